/*
 * Renders the single and the multiple doctor picker against a test clinic with four members, types
 * into them, and compares what the form saves. Every test starts from the same members and closes
 * its clinic afterwards. The value checked is the id of a membership, while the typed text is a
 * name.
 */
import { screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { addMember } from '#test/addMember';
import { openPickerField } from '#test/openPickerField';
import { openTestClinic } from '#test/openTestClinic';
import { AssignedDoctorComboboxField } from './AssignedDoctorComboboxField';
import { AssignedDoctorMultiComboboxField } from './AssignedDoctorMultiComboboxField';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  const names = { rana: 'رنا', adam: 'آدم', nameless: null, huda: 'هدى' };
  for (const [id, first_name] of Object.entries(names)) {
    // Huda is the only one who isn't a doctor, so a picker that lists doctors can't offer her.
    await addMember(clinic.db, { id, first_name, roles: [id === 'huda' ? 'assistant' : 'doctor'] });
  }
});
afterEach(() => clinic.close());

const open = (field: ReactNode, initialValues: object) => openPickerField(clinic, 'doctor', field, initialValues);

it('offers only the doctors to whom the member may assign the record', async () => {
  const field = (
    <AssignedDoctorComboboxField<{ doctor?: string; doctors?: string[] }>
      name="doctor"
      isOffered={({ id }) => id !== 'adam'}
      testID="doctor"
    />
  );
  // The member without a first name is preselected, so the field has to show the substitute text
  // for the name. The search for Adam then finds nothing because `isOffered` rejects him, not
  // because of the spelling without a madda: the same text finds him in the last test.
  const { find, saved } = await open(field, { doctor: 'nameless' });
  await screen.findByText('(مجهول الاسم)');
  await find('ادم');
  await screen.findByText('لا نتائج مطابقة');
  await find('رنا{Enter}');
  expect(await saved()).toEqual({ doctor: 'rana' });
});

it('names a selected member who is no longer a doctor', async () => {
  await open(<AssignedDoctorComboboxField<{ doctor?: string; doctors?: string[] }> name="doctor" testID="doctor" />, {
    doctor: 'huda',
  });
  await screen.findByText('هدى');
});

it('selects several doctors, and the option for none', async () => {
  const nullOption = { textValue: 'دون طبيب' };
  const field = (
    <AssignedDoctorMultiComboboxField<{ doctor?: string; doctors?: string[] }>
      name="doctors"
      nullOption={nullOption}
      testID="doctor"
    />
  );
  const { find, saved } = await open(field, { doctors: ['rana'] });
  await find('ادم{Enter}');
  await screen.findByLabelText('إزالة آدم');
  // The option for none is stored as null beside the ids and doesn't replace them, so the saved
  // list has three entries in the order of selection.
  await find('دون{Enter}{Escape}');
  await screen.findByLabelText('إزالة دون طبيب');
  expect(await saved()).toEqual({ doctors: ['rana', 'adam', null] });
});
