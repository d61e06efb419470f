/*
 * Saves phone numbers to a test database and reads them back in key order. The tests pass the
 * numbers a form was opened with to play a user whose form is older than what a colleague has
 * saved since. They also check which rows are rewritten, by their ids and update times.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { newPatientPhoneRows } from './newPatientPhoneRows';
import { savePatientPhoneNumbers } from './savePatientPhoneNumbers';

const PATIENT = 'patient';
const [home, mobile, office] = ['+963112233445', '+963944123456', '+963933765432'] as [string, string, string];

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  ({ db } = await openTestDatabase());
});

/**
 * The number doubles as the row's id, and the keys a0, a1 and so on follow the array's order.
 */
const store = (numbers: readonly string[]) => {
  const times = { created_at: '2026-01-01', updated_at: '2026-01-01' };
  const rows = numbers.map((value, index) => ({
    id: value,
    patient_profile_id: PATIENT,
    value,
    order_key: `a${index}`,
  }));
  return db
    .insertInto('patient_phone_numbers')
    .values(rows.map((row) => ({ ...row, ...times })))
    .execute();
};
const read = () =>
  db.selectFrom('patient_phone_numbers').orderBy('order_key').select(['id', 'value', 'updated_at']).execute();
const values = async () => (await read()).map(({ value }) => value);

it('keeps the row of a number that was stored in the local format', async () => {
  await store(['0944 123 456', home]);
  const [before] = await read();
  // With the country SY, '0944 123 456' becomes the mobile number, so its row is rewritten instead
  // of being replaced.
  await savePatientPhoneNumbers(db, PATIENT, [mobile, home], { country: 'SY', now: '2026-02-02' });
  const [after, untouched] = await read();
  expect(after).toEqual({ id: before?.id, value: mobile, updated_at: '2026-02-02' });
  expect(untouched?.updated_at).toBe('2026-01-01');
});

it('keeps what colleagues changed while the form was open', async () => {
  await store([home, mobile]);
  const opened = [home, mobile];
  // The colleague's save: it drops home and adds office.
  await savePatientPhoneNumbers(db, PATIENT, [mobile, office]);
  // The form's numbers are as it was opened, so home isn't brought back and office stays.
  await savePatientPhoneNumbers(db, PATIENT, opened, { opened });
  expect(await values()).toEqual([mobile, office]);
  // Without opened, the list is taken literally, and an empty one deletes all numbers.
  await savePatientPhoneNumbers(db, PATIENT, []);
  expect(await values()).toEqual([]);
});

it('keeps the order that colleagues gave the numbers while the form was open', async () => {
  await store([home, mobile]);
  const opened = [home, mobile];
  await savePatientPhoneNumbers(db, PATIENT, [office, mobile, home]);
  // The user has moved nothing, so the stored order wins.
  await savePatientPhoneNumbers(db, PATIENT, opened, { opened });
  expect(await values()).toEqual([office, mobile, home]);
  // Now the user has swapped two numbers. That order wins, and office, which the form never
  // showed, goes last.
  await savePatientPhoneNumbers(db, PATIENT, [mobile, home], { opened });
  expect(await values()).toEqual([mobile, home, office]);
});

it('keeps the order of imported numbers', async () => {
  const imported = newPatientPhoneRows(PATIENT, [office, home, mobile], '2026-01-01');
  await db.insertInto('patient_phone_numbers').values(imported).execute();
  expect(await values()).toEqual([office, home, mobile]);
  await savePatientPhoneNumbers(db, PATIENT, [office, mobile, home], { now: '2026-02-02' });
  expect(await values()).toEqual([office, mobile, home]);
  // Office and home keep their keys; only the mobile number's row moves between them.
  expect((await read()).filter(({ updated_at }) => updated_at === '2026-02-02')).toHaveLength(1);
});
