/*
 * Runs submitPatient against a test database that is opened before each test and closed after it.
 * The helpers add and edit wrap the call with the settings of one clinic, while patient, phones
 * and links read the stored rows back. Edits are given the values the form was opened with, so a
 * test can play a form that has become outdated.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { type PatientValues, submitPatient } from './submitPatient';

const [mobile, office, home] = ['+963944123456', '+963933765432', '+963112233445'] as [string, string, string];
const clinic = { organizationId: 'clinic', defaultCountry: 'SY' };

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
});
afterEach(() => powersync.close());

const add = (values: PatientValues) => submitPatient(db, { ...clinic, values, isNew: true, initialLabelIds: [] });
/**
 * The opened values serve as the baseline and, overlaid with the changes, as the submitted values.
 * They need not match what is stored by then.
 */
const edit = (existingId: string, initialValues: PatientValues, changes: PatientValues, organizationId = 'clinic') =>
  submitPatient(db, {
    ...clinic,
    organizationId,
    values: { ...initialValues, ...changes },
    isNew: false,
    existingId,
    initialValues,
    initialLabelIds: initialValues.label_ids ?? [],
  });
/**
 * Takes the first row without a filter or an order, so it is meaningful while one patient is
 * stored.
 */
const patient = () => db.selectFrom('patient_profiles').selectAll().executeTakeFirstOrThrow();
const phones = async () =>
  (await db.selectFrom('patient_phone_numbers').select('value').orderBy('order_key').execute()).map(
    ({ value }) => value,
  );
const links = () =>
  db
    .selectFrom('patient_profile_label_associations')
    .select(['id', 'patient_profile_label_id as label'])
    .orderBy('patient_profile_label_id')
    .execute();

it('stores empty fields as null, and each phone number once', async () => {
  const { phoneCount } = await add({
    first_name: 'سلمى',
    org_local_id: ' 1047 ',
    gender: '',
    note: '',
    date_of_birth: '',
    phone_numbers: ['٠٩٤٤ ١٢٣ ٤٥٦', '', mobile],
  });
  // The first and third entries normalize to the same number and the blank one is dropped, so
  // three entries count as 1.
  expect(phoneCount).toBe(1);
  expect(await phones()).toEqual([mobile]);
  expect(await patient()).toMatchObject({
    org_local_id: '1047',
    organization_id: 'clinic',
    gender: null,
    note: null,
    date_of_birth: null,
  });
  await add({ first_name: 'نور', org_local_id: '  ', phone_numbers: [''] });
  // phones reads the numbers of all patients, so an unchanged list shows that the blank entry
  // stored nothing for the second one.
  expect(await phones()).toEqual([mobile]);
});

it('keeps what colleagues changed while the form was open, and the patient’s clinic', async () => {
  const opened = { first_name: 'سلمى', note: 'قديمة', phone_numbers: [mobile], label_ids: ['A', 'B'] };
  const { patientId } = await add(opened);
  await db.updateTable('patient_profiles').set({ email: 's@example.org' }).execute();
  // This is the colleague's save: it changes the note and adds a number and label C, none of which
  // is in the opened values.
  await edit(patientId, opened, { note: 'جديدة', phone_numbers: [mobile, office], label_ids: ['A', 'B', 'C'] });
  const before = await links();

  const changes = { address: 'حلب', phone_numbers: [home, mobile], label_ids: ['B', 'C'] };
  await edit(patientId, opened, changes, 'other clinic');
  expect(await patient()).toMatchObject({
    note: 'جديدة',
    address: 'حلب',
    email: 's@example.org',
    organization_id: 'clinic',
  });
  // The form's own numbers come first in its order; the office number, unknown to the form, is
  // kept behind them.
  expect(await phones()).toEqual([home, mobile, office]);
  // Sorted by label, the links were A, B, C. Dropping A leaves B and C with their former ids, so
  // neither link was created anew.
  expect(await links()).toEqual(before.slice(1));
});

it('removes a number that was stored in the local format', async () => {
  const { patientId } = await add({ first_name: 'سلمى', phone_numbers: [mobile] });
  await db.updateTable('patient_phone_numbers').set({ value: '0944 123 456' }).execute();
  // The opened number is compared both as shown and in its normalized form, so the local spelling
  // is still recognized as removed.
  await edit(patientId, { phone_numbers: ['0944 123 456'] }, { phone_numbers: [''] });
  expect(await phones()).toEqual([]);
});

it('saves everything or nothing', async () => {
  const { patientId } = await add({ first_name: 'سلمى' });
  // An object cannot be bound as a label id, so only the last statement fails.
  const broken = { first_name: 'ليلى', label_ids: [{} as string] };
  await expect(edit(patientId, { first_name: 'سلمى' }, broken)).rejects.toThrow();
  // The new first name was written earlier in the same transaction, so the old one is back only if
  // that was rolled back.
  expect(await patient()).toMatchObject({ first_name: 'سلمى' });
});
