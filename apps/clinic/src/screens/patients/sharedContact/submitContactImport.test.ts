/*
 * These tests run submitContactImport against a database that is opened before each test and
 * closed after it, and then read the patient and phone number rows back. They cover making a
 * patient, choosing a name, joining notes, merging, and the refusals that must leave the data as
 * it was. Merge tests first seed the patient "rima" through the insert helper, because a merge
 * needs a row to find.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { IMPORT_NEW, mergeWith, submitContactImport } from './submitContactImport';

/**
 * The same numbers also appear below as typed locally, such as 0944 123 456 for the first, so a
 * test passes only if both spellings are compared in normalized form.
 */
const [mobile, office, home] = ['+963944123456', '+963933765432', '+963112233445'] as [string, string, string];
type Contact = Parameters<typeof submitContactImport>[1]['contact'];

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
});
afterEach(() => clinic.powersync.close());

const submit = (action: string, contact: Partial<Contact>, organizationId = 'clinic') =>
  submitContactImport(clinic.db, {
    action,
    contact: { phoneNumbers: [], emails: [], addresses: [], ...contact },
    organizationId,
    defaultCountry: 'SY',
  });
const patients = () => clinic.db.selectFrom('patient_profiles').selectAll().execute();
/**
 * Sorted by order_key, so the expectations check the order of the numbers as well as their values.
 */
const phones = () =>
  clinic.db.selectFrom('patient_phone_numbers').select(['id', 'value']).orderBy('order_key').execute();
const values = async () => (await phones()).map(({ value }) => value);

it('makes a patient of a contact', async () => {
  const { patientId } = await submit(IMPORT_NEW, {
    firstName: ' سلمى ',
    lastName: 'الخطيب',
    phoneNumbers: ['٠٩٤٤ ١٢٣ ٤٥٦', mobile, 'تحويلة 12'],
    emails: ['s@example.org', 'other@example.org'],
    addresses: ['حلب'],
    note: 'حساسية بنسلين',
  });
  expect(await patients()).toMatchObject([
    {
      id: patientId,
      organization_id: 'clinic',
      first_name: 'سلمى',
      last_name: 'الخطيب',
      email: 's@example.org',
      address: 'حلب',
      note: 'حساسية بنسلين',
    },
  ]);
  // The number in Arabic digits and the international one are the same, so one row remains. The
  // text that is no phone number is kept as it was written.
  expect(await values()).toEqual([mobile, 'تحويلة 12']);
});

it.each([
  [{ lastName: 'الخطيب', phoneNumbers: [mobile] }, 'الخطيب'],
  [{ firstName: ' ', phoneNumbers: ['0944 123 456'] }, '0944 123 456'],
  [{}, '—'],
])('finds a name for %o', async (contact, name) => {
  await submit(IMPORT_NEW, contact);
  expect(await patients()).toMatchObject([{ first_name: name, last_name: null }]);
});

/**
 * Inserts the numbers directly, without normalizing them, so a test can start from a stored number
 * in local form.
 */
const store = async (columns: object = {}, ...numbers: string[]) => {
  await clinic.insert('patient_profiles', { id: 'rima', first_name: 'ريما', organization_id: 'clinic', ...columns });
  const rows = numbers.map((value, index) => ({
    id: value,
    patient_profile_id: 'rima',
    value,
    order_key: `a${index}`,
  }));
  if (rows.length > 0) await clinic.insert('patient_phone_numbers', ...rows);
};

it.each([
  ['سكري', 'ضغط', 'سكري\n\n---\nضغط'],
  ['سكري', undefined, 'سكري'],
  ['سكري\n\n---\nضغط', 'ضغط', 'سكري\n\n---\nضغط'],
  [null, 'ضغط', 'ضغط'],
  [null, undefined, null],
])('joins the note %o with %o', async (stored, note, expected) => {
  await store({ note: stored });
  await submit(mergeWith('rima'), { note });
  expect(await patients()).toMatchObject([{ note: expected }]);
});

it('adds to a patient only what is missing, and leaves every stored number as it is', async () => {
  await store({ email: 'r@example.org' }, '0944 123 456', home);
  const before = await phones();
  await submit(mergeWith('rima'), {
    firstName: 'أم سامر',
    phoneNumbers: [home, mobile, '0933 765 432'],
    emails: ['new@example.org'],
    addresses: ['حلب'],
  });
  expect(await patients()).toMatchObject([{ first_name: 'ريما', email: 'r@example.org', address: 'حلب' }]);
  // The ids are compared too, so this would fail if the stored rows were deleted and written
  // again.
  expect((await phones()).slice(0, 2)).toEqual(before);
  // The shared mobile number is missing here because the stored 0944 123 456 normalizes to it.
  // Only the office number is new.
  expect(await values()).toEqual(['0944 123 456', home, office]);
});

it.each([
  ['archived meanwhile', { archived_at: '2026-03-01' }],
  ['of another clinic', { organization_id: 'other' }],
])('merges nothing into a patient who is %s', async (_, columns) => {
  await store(columns);
  await expect(submit(mergeWith('rima'), { phoneNumbers: [mobile], note: 'ضغط' })).rejects.toThrow('Patient not found');
  expect(await patients()).toMatchObject([{ note: null }]);
  expect(await phones()).toEqual([]);
});

it('writes nothing for an unknown action', async () => {
  await expect(submit('import', { firstName: 'سلمى' })).rejects.toThrow('Unknown action: import');
  expect(await patients()).toEqual([]);
});
