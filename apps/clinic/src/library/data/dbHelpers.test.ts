/*
 * Checks how lists and booleans are converted in memory, and lets a test database evaluate the SQL
 * fragments, whose effect shows only in the rows that come back. The stored-list cases also count
 * logged errors through a replaced logger. The date test runs one query twice, first with SQLite's
 * own `localtime` and then with offsets worked out in JavaScript, and expects equal days.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { isClinicElsewhere$ } from '../locale/isClinicElsewhere';
import { dbHelpers } from './dbHelpers';

/**
 * Vitest lifts `vi.mock` above the imports, and `dbHelpers` creates its logger while it loads, so
 * the spy has to exist by then.
 */
const report = vi.hoisted(() => vi.fn());
vi.mock('../logging/createLogger', () => ({ createLogger: () => ({ error: report }) }));
afterEach(() => report.mockClear());

// The last column counts logged errors. `5` is valid JSON but no array, so it is logged and stays
// a string.
it.each([
  ['', [], 0],
  [null, [], 0],
  ['[1,2]', [1, 2], 0],
  [['a'], ['a'], 0],
  ['{a, b}', ['a', 'b'], 1],
  ['x', 'x', 1],
  ['5', '5', 1],
])('reads the stored list %j as %j', (stored, list, reports) => {
  expect(dbHelpers.parseJsonArray(stored as string)).toEqual(list);
  expect(report).toHaveBeenCalledTimes(reports);
});

it('reads and writes booleans as the database keeps them', () => {
  // Reading is strict and takes only 1 and true, so the string '1' is false; writing goes by
  // truthiness.
  expect([1, true, '1', 0, null].map(dbHelpers.fromDbBool)).toEqual([true, true, false, false, false]);
  expect([true, false, null].map(dbHelpers.toDbBool)).toEqual([1, 0, 0]);
});

it('finds a value in a stored list', async () => {
  const { db, powersync } = await openTestDatabase();
  for (const id of ['noor', 'yasmin']) await powersync.execute('INSERT INTO organizations (id) VALUES (?)', [id]);
  const { jsonArrayIncludes } = dbHelpers;
  const rows = await db
    .selectFrom('organizations')
    .select(({ ref }) => jsonArrayIncludes('["noor"]', ref('organizations.id')).as('isListed'))
    .orderBy('id')
    .execute();
  expect(rows).toEqual([{ isListed: 1 }, { isListed: 0 }]);
  await powersync.close();
});

it('reckons the days of a clinic elsewhere as SQLite does for those of the device', async () => {
  // Its clocks change in April and October.
  vi.stubEnv('TZ', 'Africa/Cairo');
  const { db, powersync } = await openTestDatabase();
  for (const id of [
    '2026-01-01T22:30:00.000Z',
    '2026-04-23T21:30:00.000Z',
    '2026-07-01T21:30:00.000Z',
    '2026-12-31T21:30:00.000Z',
  ])
    await powersync.execute('INSERT INTO organizations (id) VALUES (?)', [id]);
  const read = () =>
    db
      .selectFrom('organizations')
      .select(({ ref }) => dbHelpers.localDate(ref('id'), new Date(2026, 0), new Date(2026, 11, 31, 23)).as('day'))
      .orderBy('id')
      .execute();
  const ofDevice = await read();
  // Cairo is two hours ahead of UTC in winter and three in summer. So 21:30 UTC is 23:30 on 23
  // April, just before the change, but 00:30 of the next day in July.
  expect(ofDevice.map(({ day }) => day)).toEqual(['2026-01-02', '2026-04-23', '2026-07-02', '2026-12-31']);
  // `localDate` looks at this flag while the SQL is built, so `read` has to build its query anew.
  isClinicElsewhere$.set(true);
  expect(await read()).toEqual(ofDevice);
  isClinicElsewhere$.set(false);
  await powersync.close();
  vi.unstubAllEnvs();
});
