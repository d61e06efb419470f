/*
 * Drives the patient picker inside a form, with a searchable test database behind it. The tests
 * type into the field, press Enter or click an option, and then compare the form's saved values.
 * They cover whom Enter may choose, how archived patients and namesakes appear, and what the form
 * for a new patient starts with.
 */
import { screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { createLogger } from '#/library/logging/createLogger';
import { openPickerField } from '#test/openPickerField';
import { openTestClinic } from '#test/openTestClinic';
import { PatientComboboxField } from './PatientComboboxField';

// Vitest hoists this call above the imports, so the picker gets the test list when it loads.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
});
afterEach(() => clinic.close());

/**
 * The organization must be the one that the tests insert patients with, or the picker's condition
 * leaves them out.
 */
const field = (
  <PatientComboboxField<{ patient: string }>
    name="patient"
    organizationId="clinic"
    logger={createLogger('test')}
    testID="patient"
  />
);

// The typed values cover a whole file number, an Arabic digit, a number without its leading zeros,
// a phone number in local notation and a name spelled without its marks.
it.each([
  ['1500', '1500'],
  ['٥', '5'],
  ['57', '0057'],
  ['0944123456', '1500'],
  ['محمد احمد', '1500'],
])('chooses by Enter whose number or name is exactly %s', async (typed, org_local_id) => {
  // The other patient is a minute newer and only partly matches: 15007 holds 1500, and the longer
  // phone number begins with the typed one. Neither may beat the exact match.
  const times = (minute: number) => ({ organization_id: 'clinic', updated_at: `2026-01-01T00:0${minute}:00.000Z` });
  await clinic.insert(
    'patient_profiles',
    { id: 'exact', first_name: 'محمّد', last_name: 'أحمد', org_local_id, ...times(0) },
    { id: 'other', first_name: 'محمد', last_name: 'أحمد الحلبي', org_local_id: '15007', ...times(1) },
  );
  await clinic.insert(
    'patient_phone_numbers',
    { id: 'one', patient_profile_id: 'exact', value: '+963944123456' },
    { id: 'two', patient_profile_id: 'other', value: '+9639441234567' },
  );
  const { find, saved } = await openPickerField(clinic, 'patient', field, {});
  await find(`${typed}{Enter}`);
  // Waits until the field shows the choice, since the saved values are read right after.
  await within(screen.getByTestId('patient')).findByText(/أحمد/);
  expect(await saved()).toEqual({ patient: 'exact' });
});

it('takes nobody by Enter whose number only holds the typed one, and names the archived patient who has it', async () => {
  const add = (id: string, org_local_id: string, more = {}) =>
    clinic.insert('patient_profiles', { id, first_name: id, org_local_id, organization_id: 'clinic', ...more });
  // 21017 holds 1017 but isn't equal to it, and the patient who has exactly 1017 is archived.
  await add('سامر', '21017');
  await add('أمل', '1017', { archived_at: '2026-01-01T00:00:00.000Z' });
  const { find } = await openPickerField(clinic, 'patient', field, {});
  await find('1017{Enter}');
  expect((await screen.findByTestId('archived-with-number')).textContent).toContain('أمل');
  await screen.findByTestId('patient-option-سامر');
  // No option is active, so Enter has nothing to take, though the partial match is listed.
  expect(document.querySelector('[aria-activedescendant]')).toBeNull();
  expect(screen.getByTestId('patient').textContent).not.toContain('سامر');
});

it('offers to add a patient with the number that nobody has', async () => {
  const { find } = await openPickerField(clinic, 'patient', field, {});
  await find('57');
  // The label names the number because nobody has it and the typed text holds no name.
  (await screen.findByText('إضافة مريض جديد برقم "57"')).click();
  const form = await screen.findByTestId('patient-form');
  // The typed digits go to the file number, not to the first name.
  expect(await within(form).findByLabelText(/رقم الملف/)).toHaveProperty('value', '57');
  expect(within(form).getByLabelText(/الاسم الأول/)).toHaveProperty('value', '');
});

// The second value is archived_at; null stands for a patient who isn't archived.
it.each([
  ['a patient', null],
  ['an archived patient', '2026-01-01T00:00:00.000Z'],
])('leaves the typed number of %s with them when another is added', async (_, archived_at) => {
  const owner = { organization_id: 'clinic', first_name: 'أمل', org_local_id: '57', archived_at };
  await clinic.insert('patient_profiles', { id: 'owner', ...owner });
  const { find } = await openPickerField(clinic, 'patient', field, {});
  await find('57');
  // A string matches the whole text, so this finds only the label without the number.
  (await screen.findByText('إضافة مريض جديد')).click();
  const form = await screen.findByTestId('patient-form');
  // The number is taken, so the form opens without initial values.
  expect(await within(form).findByLabelText(/رقم الملف/)).toHaveProperty('value', '');
});

it('shows the file numbers of namesakes, in the list and in the field', async () => {
  const add = (id: string, first_name: string, org_local_id: string) =>
    clinic.insert('patient_profiles', { id, first_name, org_local_id, organization_id: 'clinic' });
  // The first two names differ only in a mark and the article, so they count as namesakes. The
  // third has none and is shown without a number.
  await add('one', 'محمد الخطيب', '25857');
  await add('other', 'محمّد خطيب', '1093');
  await add('only', 'محمد العلي', '77');
  // The field starts with a namesake chosen, so the file number must show there before any search.
  const { find, saved } = await openPickerField(clinic, 'patient', field, { patient: 'other' });
  await within(screen.getByTestId('patient')).findByText(/1093/);
  await find('محمد');
  const row = await screen.findByTestId('patient-option-one');
  await within(row).findByText(/25857/);
  expect(screen.getByTestId('patient-option-only').textContent).toBe('محمد العلي');
  row.click();
  await within(screen.getByTestId('patient')).findByText(/25857/);
  expect(await saved()).toEqual({ patient: 'one' });
});

it('leaves the choice between namesakes to the user, whose amount is no search for somebody else', async () => {
  // Both patients have the same whole name, so Enter after it can't tell which one is meant.
  const lama = { first_name: 'لمى', last_name: 'الزعبي', organization_id: 'clinic' };
  await clinic.insert(
    'patient_profiles',
    { ...lama, id: 'one', org_local_id: '1143', updated_at: '2026-01-02' },
    { ...lama, id: 'other', org_local_id: '1044', updated_at: '2026-01-01' },
  );
  const { find, saved } = await openPickerField(clinic, 'patient', field, {});
  // The first Enter leaves the choice open, and the 10 is what a user would type as the amount in
  // the belief that a patient was chosen.
  await find('لمى الزعبي{Enter}10{Enter}');
  // The money is counted first.
  const later = Date.now() + 10_000;
  // Puts the clock ten seconds ahead, so the second 10 comes after a long pause without a real
  // wait.
  vi.spyOn(Date, 'now').mockImplementation(() => later);
  await userEvent.keyboard('10{Enter}');
  vi.mocked(Date.now).mockRestore();
  // The file number 1143 holds no 10, so this row shows that the name is still what is searched
  // for.
  await within(await screen.findByTestId('patient-option-one')).findByText(/1143/);
  within(screen.getByTestId('patient-option-other')).getByText(/1044/);
  // Only moving to a row and pressing Enter settles it. The second row is the patient who was
  // updated earlier.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  await within(screen.getByTestId('patient')).findByText(/1044/);
  expect(await saved()).toEqual({ patient: 'other' });
});
