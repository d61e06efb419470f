import { sql } from 'kysely';
import { afterEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '../../../test/openTestDatabase';
import { dbHelpers } from './dbHelpers';

const report = vi.hoisted(() => vi.fn());
vi.mock('../logging/createLogger', () => ({ createLogger: () => ({ error: report }) }));
afterEach(() => report.mockClear());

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
  expect([1, true, '1', 0, null].map(dbHelpers.fromDbBool)).toEqual([true, true, false, false, false]);
  expect([true, false, null].map(dbHelpers.toDbBool)).toEqual([1, 0, 0]);
});

it('lists a patient’s numbers in their order, and finds a value in a stored list', async () => {
  const { db, powersync } = await openTestDatabase();
  for (const id of ['rima', 'sami']) await powersync.execute('INSERT INTO patient_profiles (id) VALUES (?)', [id]);
  for (const [value, order] of [
    ['+963 2', 'b'],
    ['+963 1', 'a'],
  ]) {
    await powersync.execute(
      "INSERT INTO patient_phone_numbers (id, patient_profile_id, value, order_key) VALUES (uuid(), 'rima', ?, ?)",
      [value, order],
    );
  }
  const rows = await db
    .selectFrom('patient_profiles as patient')
    .select([
      dbHelpers.patientPhoneNumbersJson(sql.ref('patient.id')).as('phones'),
      dbHelpers.jsonArrayIncludes('["rima"]', sql.ref('patient.id')).as('isListed'),
    ])
    .orderBy('patient.id')
    .execute();
  expect(rows).toEqual([
    { phones: '["+963 1","+963 2"]', isListed: 1 },
    { phones: '[]', isListed: 0 },
  ]);
  await powersync.close();
});
