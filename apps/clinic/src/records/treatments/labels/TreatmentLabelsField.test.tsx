/*
 * Tests the labels field inside a form, and `submitTreatmentLabel` on its own, against the
 * database of a test clinic. Each test starts with a new clinic that holds one label, which it
 * selects, searches for or collides with. `open` renders the form and opens the field, so that a
 * test can type into the search at once.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { Footer } from '#/components/forms/fieldKit/FormLayer';
import { generateStableHexColor } from '#/utils/labelColorUtils';
import { openTestClinic } from '#test/openTestClinic';
import { DuplicateTreatmentLabelError, submitTreatmentLabel } from './submitTreatmentLabel';
import { TreatmentLabelsField } from './TreatmentLabelsField';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let urgent: { id: string };
beforeEach(async () => {
  clinic = await openTestClinic();
  urgent = await submitTreatmentLabel(clinic.db, { label: 'استعجال', hexColor: '#ef4444', organizationId: 'clinic' });
});
afterEach(() => clinic.close());

const save = vi.fn();
const open = async (label_ids: string[] = []) => {
  // The mock is shared by the tests, so calls from an earlier one must be cleared.
  save.mockReset();
  const user = await clinic.show(
    <EnhancedForm initialValues={{ label_ids }} onSubmit={(values) => save(values)}>
      <TreatmentLabelsField />
      <Footer onClose={() => {}} />
    </EnhancedForm>,
  );
  await user.click(screen.getByTestId('treatment-labels'));
  return user;
};
const labels = () => clinic.db.selectFrom('treatment_labels').selectAll().orderBy('created_at').execute();

it('saves a new label at once, so that it is uploaded before the treatment', async () => {
  const user = await open([urgent.id]);
  await user.type(await screen.findByTestId('treatment-labels-search'), ' كفالة {Enter}');
  await screen.findByLabelText('إزالة كفالة');
  // Read before the form is saved, which shows that the label does not wait for the treatment. The
  // typed spaces around the name are gone.
  const created = (await labels()).find(({ label }) => label === 'كفالة');
  // The colour is derived from the id, so the expected one can only be computed once the row
  // exists.
  expect(created).toMatchObject({ organization_id: 'clinic', hex_color: generateStableHexColor(created?.id ?? '') });
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(save).toHaveBeenCalledExactlyOnceWith({ label_ids: [urgent.id, created?.id] }));
});

it('opens the label form if nothing was typed, and refuses a name that exists', async () => {
  const user = await open();
  await user.type(await screen.findByTestId('treatment-labels-search'), '{ArrowUp}{Enter}');
  await user.type(await screen.findByTestId('label-name'), ' استعجال{Enter}');
  await screen.findByText('يوجد وسم بنفس الاسم " استعجال" بالفعل');
  // This is appended to the refused name, which is still in the input, and makes it unique.
  await user.type(screen.getByTestId('label-name'), ' شديد{Enter}');
  await screen.findByLabelText('إزالة استعجال شديد');
  // The label from the setup and the new one: the refused attempt stored nothing.
  expect(await labels()).toHaveLength(2);
});

it('finds labels in any spelling, and offers no new label without the permission', async () => {
  clinic.refused.add('treatment_labels.add');
  const user = await open();
  const search = await screen.findByTestId('treatment-labels-search');
  await user.type(search, 'كفالة');
  // With the permission, the same text would create a label, as in the first test.
  await screen.findByText('لا نتائج مطابقة');
  await user.clear(search);
  // Typed with a hamza below the alef, while the stored name has a plain alef.
  await user.type(search, 'إستعجال{Enter}');
  await screen.findByLabelText('إزالة استعجال');
});

it('refuses a second label of the same name, except in another clinic', async () => {
  const add = (label: string, organizationId: string) =>
    submitTreatmentLabel(clinic.db, { label, hexColor: null, organizationId });
  // The trailing space does not make the name a different one, yet the error quotes it as typed.
  await expect(add('استعجال ', 'clinic')).rejects.toThrow(new DuplicateTreatmentLabelError('استعجال '));
  expect(await add('استعجال ', 'elsewhere')).toMatchObject({ label: 'استعجال', hex_color: null });
});
