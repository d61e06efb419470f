/*
 * Checks the search against a real test database, as its result depends on both the SQL
 * preselection and the comparison in JavaScript after it. Patients are inserted with `add`, and
 * `find` reduces the result to ids in the order returned.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { newPatientPhoneRows } from '#/records/patients/phoneNumbers/newPatientPhoneRows';
import { openTestDatabase } from '#test/openTestDatabase';
import { findMatchingPatients } from './findMatchingPatients';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
});
afterEach(() => clinic.powersync.close());

const add = async (id: string, numbers: readonly string[], columns: object = {}) => {
  await clinic.insert('patient_profiles', { id, first_name: id, organization_id: 'clinic', ...columns });
  // A patient without numbers gets no telephone rows at all.
  if (numbers.length > 0) {
    await clinic.insert('patient_phone_numbers', ...newPatientPhoneRows(id, numbers, '2026-01-01'));
  }
};
const find = async (...phoneNumbers: string[]) =>
  (await findMatchingPatients(clinic.db, { phoneNumbers }, 'clinic')).map(({ id }) => id);

it('finds a number however it is stored, among the patients of the clinic', async () => {
  await add('as stored now', ['+963112233445', '+963944123456']);
  await add('as written', ['0944 123-456 (الأم)']);
  await add('in arabic digits', ['٠٩٤٤ ١٢٣ ٤٥٦']);
  await add('with another number', ['+963944123457']);
  await add('with the same digits in between', ['+963941234567']);
  await add('archived', ['+963944123456'], { archived_at: '2026-01-01' });
  await add('elsewhere', ['+963944123456'], { organization_id: 'other' });
  await add('without a number', []);
  // The number's pattern is %4%1%2%3%4%5%6%, which +963941234567 fits as well. That patient is
  // dropped only by the later comparison of the endings.
  expect(await find('0944 123 456')).toEqual(['as stored now', 'as written', 'in arabic digits']);
  // One matching number is enough: 0112233445 ends with 112233445, the last nine digits of the
  // stored one, while the second number belongs to nobody.
  expect(await find('٠١١ ٢٢٣٣٤٤٥', '0933765432')).toEqual(['as stored now']);
});

it('begins with whoever has the contact’s name among those of one telephone', async () => {
  for (const first_name of ['أحمد', 'سلمى', 'هدى', 'يوسف']) {
    await add(first_name, ['+963944123456'], { first_name, last_name: 'الخطيب' });
  }
  // The name ends in a different letter from the stored one, so it is equal only after folding.
  // The others keep their order by name.
  const contact = { firstName: 'هدي', lastName: 'الخطيب', phoneNumbers: ['0944123456'] };
  const found = await findMatchingPatients(clinic.db, contact, 'clinic');
  expect(found.map(({ id }) => id)).toEqual(['هدى', 'أحمد', 'سلمى', 'يوسف']);
});

it('gives each patient’s numbers in their order, and nobody for a contact without any', async () => {
  await add('rima', ['+963933765432', '+963112233445', '+963944123456']);
  await add('sami', ['تحويلة']);
  // Seven digits are just enough to match an ending. The numbers come back in the order they were
  // added, not sorted and not with the match first.
  expect(await findMatchingPatients(clinic.db, { phoneNumbers: ['2233445'] }, 'clinic')).toEqual([
    {
      id: 'rima',
      first_name: 'rima',
      last_name: null,
      phone_numbers: ['+963933765432', '+963112233445', '+963944123456'],
    },
  ]);
  // Texts without digits are left out before the query, so they don't match the equally digitless
  // entry of `sami`.
  expect([await find(), await find('', 'لا يوجد')]).toEqual([[], []]);
});
