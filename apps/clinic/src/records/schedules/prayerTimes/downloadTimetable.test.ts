/*
 * Runs `downloadTimetable` against a real test database, with the server's reply mocked, and
 * compares the stored ids and day counts before and after. Each test starts with two timetables of
 * city 5, one of the app's version and one of another. The last test sorts errors into those worth
 * another attempt and the permanent ones.
 */
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { downloadTimetable, isPermanentDownloadError, TimetableVersionMismatchError } from './downloadTimetable';
import { monthsToDays } from './timetableRows';

/**
 * `vi.mock` is moved above the imports, so the function that its factory refers to has to be
 * hoisted too.
 */
const query = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { prayerTimes: { timetable: { query } } } }));

const reply = {
  version: '1',
  months: [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31].map((days) => '050006001200150018001930'.repeat(days)),
  city: { name: 'حمص', latitude: 34.73, longitude: 36.71 },
  baseUtcOffset: 3,
};

let opened: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  opened = await openTestDatabase();
  query.mockReset().mockResolvedValue(reply);
  // The last part of the id is the data version: a successful download has to spare `SY:5:1` and
  // remove `SY:5:0`, along with the single day of each.
  for (const [id, data_version] of [
    ['SY:5:1', '1'],
    ['SY:5:0', '0'],
  ] as const) {
    await opened.db
      .insertInto('prayer_timetables')
      .values({ id, data_version } as never)
      .execute();
    await opened.db
      .insertInto('prayer_timetable_days')
      .values(monthsToDays(id, ['050006001200150018001930']))
      .execute();
  }
});
afterEach(() => opened.powersync.close());

/**
 * Ids of the timetables, then the day count for each id found among the days, such as "SY:5:1 1".
 * The two are read separately, so days left behind without their timetable would show.
 */
const stored = async () => {
  const rows = await opened.db.selectFrom('prayer_timetables').select('id').orderBy('id').execute();
  const days = await opened.db
    .selectFrom('prayer_timetable_days')
    .select(({ fn }) => ['timetable_id', fn.countAll<number>().as('count')])
    .groupBy('timetable_id')
    .orderBy('timetable_id')
    .execute();
  return [rows.map(({ id }) => id), days.map(({ timetable_id, count }) => `${timetable_id} ${count}`)];
};

it('replaces the former timetable of the place, and removes those of other versions', async () => {
  await downloadTimetable(opened.db, 'SY', 3);
  // The second reply has January alone, so a count of 31 instead of 366 shows that the days of the
  // first download are gone.
  query.mockResolvedValue({ ...reply, months: reply.months.slice(0, 1) });
  await downloadTimetable(opened.db, 'SY', 3);
  expect(query).toHaveBeenCalledWith({ country: 'SY', cityIndex: 3 });
  expect(await stored()).toEqual([
    ['SY:3:1', 'SY:5:1'],
    ['SY:3:1 31', 'SY:5:1 1'],
  ]);
  const row = await opened.db.selectFrom('prayer_timetables').selectAll().where('id', '=', 'SY:3:1').executeTakeFirst();
  expect(row).toMatchObject({ country: 'SY', city_index: 3, city_name: 'حمص', latitude: 34.73, base_utc_offset: 3 });
});

it('keeps what is there when the server has another version', async () => {
  const before = await stored();
  // The version is compared before the transaction starts, so even the outdated `SY:5:0` is still
  // there afterwards.
  query.mockResolvedValue({ ...reply, version: '2' });
  const mismatch = await downloadTimetable(opened.db, 'SY', 5).catch((error) => error);
  expect(mismatch).toBeInstanceOf(TimetableVersionMismatchError);
  expect(mismatch.message).toBe("Server timetables are 2, this app's 1");
  expect(await stored()).toEqual(before);
});

it('keeps what is there when the rows cannot be stored', async () => {
  const before = await stored();
  // An object cannot be stored in this column. The timetable's own row is inserted last, so the
  // failure comes after the deletions and the inserted days, and a rollback has to undo both.
  query.mockResolvedValue({ ...reply, baseUtcOffset: {} });
  await expect(downloadTimetable(opened.db, 'SY', 5)).rejects.toThrow();
  expect(await stored()).toEqual(before);
});

const refusal = (code: string) => new TRPCClientError('', { result: { error: { data: { code } } as never } });
it.each([
  [new TimetableVersionMismatchError(), true],
  [refusal('NOT_FOUND'), true],
  [refusal('BAD_REQUEST'), true],
  [refusal('INTERNAL_SERVER_ERROR'), false],
  [new TRPCClientError('Failed to fetch'), false],
  [new Error('disk full'), false],
])('%o is permanent: %s', (error, isPermanent) => {
  expect(isPermanentDownloadError(error)).toBe(isPermanent);
});
