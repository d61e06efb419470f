/*
 * Runs the phone number subquery in a test database and checks the order, the duplicates and the
 * empty case.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { patientPhoneNumbersJson } from './patientPhoneNumbersJson';

it('lists a patient’s phone numbers in order, each once', async () => {
  const { db, powersync } = await openTestDatabase();
  for (const id of ['rima', 'sami']) await powersync.execute('INSERT INTO patient_profiles (id) VALUES (?)', [id]);
  // '+963 2' is stored under the keys b and c. Its group sorts by the smaller one, b, and so
  // follows '+963 1' with a.
  for (const [value, order] of [
    ['+963 2', 'b'],
    ['+963 1', 'a'],
    ['+963 2', 'c'],
  ]) {
    await powersync.execute(
      "INSERT INTO patient_phone_numbers (id, patient_profile_id, value, order_key) VALUES (uuid(), 'rima', ?, ?)",
      [value, order],
    );
  }
  const rows = await db
    .selectFrom('patient_profiles')
    .select(({ ref }) => patientPhoneNumbersJson(ref('patient_profiles.id')).as('phones'))
    .orderBy('id')
    .execute();
  // Both results are JSON text, and a patient without numbers gets '[]' rather than null.
  expect(rows).toEqual([{ phones: '["+963 1","+963 2"]' }, { phones: '[]' }]);
  await powersync.close();
});
