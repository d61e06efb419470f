/*
 * Runs the whole viewer against a test clinic with a real table of forms, pressing its buttons and
 * then looking at both the screen and the stored row. Changes by other devices are imitated by
 * writing to the table and syncing while the layer is open. The viewer's id stays the same
 * throughout a test, since onClose is a mock: closing shows as a call, and the layer itself
 * remains.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { REQUIRED_ERROR } from '#/components/forms/validators';
import { ArchivedPatientScopeView } from '#/records/patients/archive/ArchivedPatientScope';
import { openTestClinic } from '#test/openTestClinic';
import { createEmptyQuestionnaire, type Questionnaire } from '../questionnaire/questionnaire';
import { extractResponseValues, type QuestionnaireResponse } from '../questionnaire/questionnaireResponse';
import { FilledFormViewer } from './FilledFormViewer';

/**
 * The allergy is required and the drugs are not, so a form with only the drugs counts as half
 * filled in, and one with only the allergy as complete.
 */
const HEALTH: Questionnaire = {
  ...createEmptyQuestionnaire('استمارة صحية'),
  item: [
    ...(createEmptyQuestionnaire('').item ?? []),
    { linkId: 'q-allergy', text: 'الحساسية', type: 'string', required: true },
    { linkId: 'q-drugs', text: 'الأدوية', type: 'string' },
  ],
};
const responseOf = (answers: Record<string, string>): QuestionnaireResponse => ({
  resourceType: 'QuestionnaireResponse',
  status: 'completed',
  item: Object.entries(answers).map(([linkId, valueString]) => ({ linkId, answer: [{ valueString }] })),
});

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const onClose = vi.fn();
beforeEach(async () => {
  clinic = await openTestClinic();
  // The mock is shared by all tests, and several expect exactly one call.
  onClose.mockClear();
  const add = (table: 'patient_profiles' | 'form_template_versions' | 'filled_forms', row: object) =>
    clinic.db
      .insertInto(table)
      .values(row as never)
      .execute();
  // The first name and gender are what the form can prefill; a date of birth is left out on
  // purpose of the expected answers below.
  await add('patient_profiles', { id: 'rana', first_name: 'رنا', gender: 'f' });
  await add('form_template_versions', { id: 'health', questionnaire_json: JSON.stringify(HEALTH) });
  // Cut-off JSON, which can't be parsed and so leads to the unreadable state.
  await add('form_template_versions', { id: 'broken', questionnaire_json: '{' });
  const form = { patient_profile_id: 'rana', status: 'in_progress', response_json: null };
  await add('filled_forms', { ...form, id: 'form', form_template_version_id: 'health' });
  await add('filled_forms', { ...form, id: 'unreadable', form_template_version_id: 'broken' });
});
afterEach(() => clinic.close());

const stored = () => clinic.db.selectFrom('filled_forms').selectAll().where('id', '=', 'form').executeTakeFirst();
/**
 * A form that was never saved has null here and counts as having no answers.
 */
const answers = async () => extractResponseValues(JSON.parse((await stored())?.response_json ?? '{}'));
/** What another device did, as it arrives here. */
const receive = async (changes: object) => {
  await clinic.db.updateTable('filled_forms').set(changes).where('id', '=', 'form').execute();
  // After this the tests look at the screen at once, without waiting.
  await clinic.sync();
};
const open = async ({ id = 'form' as string | null, isArchived = false } = {}) => {
  const user = await clinic.show(
    <ArchivedPatientScopeView isArchived={isArchived}>
      <FilledFormViewer patientId="rana" filledFormId={id} onClose={onClose} />
    </ArchivedPatientScopeView>,
  );
  // The layer opens only when the form has been read, so the tests can look for fields directly
  // afterwards.
  await screen.findByRole('dialog');
  return user;
};
const press = (name: string) => screen.getByRole('button', { name });

it('saves the answers with what is known of the patient, and closes', async () => {
  const user = await open();
  // Enter in a field doesn't submit the form.
  await user.type(screen.getByLabelText('الحساسية'), 'بنسلين{Enter}');
  // The status would be "completed" if Enter had submitted, since the required answer is already
  // typed.
  expect(await stored()).toMatchObject({ status: 'in_progress' });
  await user.click(press('حفظ النموذج'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // Compared exactly: the prefilled answers are stored along with the typed one, the gender "f" as
  // "female", and the unanswered drugs are left out.
  expect(await answers()).toEqual({
    'patient-first-name': 'رنا',
    'patient-gender': 'female',
    'q-allergy': 'بنسلين',
  });
  // Complete but not final: these are separate, and the form can still be changed.
  expect(await stored()).toMatchObject({ status: 'completed', finalized_at: null });
});

it('keeps a form that is half filled in: only finalising asks for the required answers', async () => {
  const user = await open();
  await user.type(screen.getByLabelText('الأدوية'), 'وارفارين');
  await user.click(press('اعتماد النموذج'));
  expect(await screen.findByText(REQUIRED_ERROR)).toBeTruthy();
  // The missing answer stops the submit before anything is written, so even the prefilled name
  // isn't stored.
  expect(await answers()).toEqual({});
  // Also shows that the failed attempt lowered the finalising flag; otherwise this press would be
  // held up by the required answer again.
  await user.click(press('حفظ النموذج'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(await answers()).toMatchObject({ 'q-drugs': 'وارفارين' });
  expect(await stored()).toMatchObject({ status: 'in_progress', finalized_at: null });
});

it('finalises with what was typed, and shows it to be read', async () => {
  const user = await open();
  await user.click(press('اعتماد النموذج'));
  expect(await screen.findByText(REQUIRED_ERROR)).toBeTruthy();
  expect(await stored()).toMatchObject({ status: 'in_progress', finalized_at: null });

  await user.type(screen.getByLabelText('الحساسية'), 'بنسلين');
  // Two quick presses must end like one: the second is either ignored while the first is running,
  // or finds the same answers already stored.
  await user.dblClick(press('اعتماد النموذج'));
  await waitFor(async () => expect((await stored())?.finalized_at).toBeTruthy());
  expect(await answers()).toMatchObject({ 'q-allergy': 'بنسلين' });
  await clinic.sync();
  // The layer stays open after finalising, now with the answers as plain text instead of fields.
  expect(screen.queryByRole('textbox')).toBeNull();
  expect(screen.getByText('بنسلين')).toBeTruthy();
  // The typed answers equal the stored ones, so none of them counts as unsaved.
  expect(screen.queryByTestId('unsaved-answers')).toBeNull();
  await user.click(screen.getByTestId('close-filled-form'));
  // The one call comes from the close button; finalising made none.
  expect(onClose).toHaveBeenCalledOnce();
});

it('keeps what is being typed while another device changes the form', async () => {
  const user = await open();
  await user.type(screen.getByLabelText('الحساسية'), 'بنسلين');
  // Changes both questions, though only the allergy was typed into. The typed field keeps its
  // value and the untouched one takes the new value.
  await receive({ response_json: JSON.stringify(responseOf({ 'q-allergy': 'لا', 'q-drugs': 'وارفارين' })) });
  expect(screen.getByLabelText('الحساسية')).toHaveProperty('value', 'بنسلين');
  expect(screen.getByLabelText('الأدوية')).toHaveProperty('value', 'وارفارين');
});

it('shows what is stored of a form that was finalised elsewhere, and what was not saved', async () => {
  const user = await open();
  await user.type(screen.getByLabelText('الحساسية'), 'بنسلين');
  const response_json = JSON.stringify(responseOf({ 'q-allergy': 'لاتكس', 'q-drugs': 'وارفارين' }));
  // The answers and the final date arrive in one write, so the form goes straight from open to
  // final with another answer.
  await receive({ response_json, finalized_at: '2026-03-01T08:00:00.000Z' });
  const unsaved = screen.getByTestId('unsaved-answers').textContent;
  expect(unsaved).toContain('بنسلين');
  // The drugs were empty on opening and nobody typed there, so they aren't listed, although the
  // stored value is now different. The typed allergy differs from both the empty start and the
  // stored answer, so it is.
  expect(unsaved).not.toContain('وارفارين');
  // The form itself has switched to the stored answer.
  expect(screen.getByText('لاتكس')).toBeTruthy();
  expect(screen.queryByText('حفظ النموذج')).toBeNull();
});

it('says that a form was deleted elsewhere, with what was typed', async () => {
  const user = await open();
  await user.type(screen.getByLabelText('الحساسية'), 'بنسلين');
  await clinic.db.deleteFrom('filled_forms').where('id', '=', 'form').execute();
  await clinic.sync();
  expect(screen.getByTestId('unsaved-answers').textContent).toContain('بنسلين');
  // The notice stands below the unsaved answers and doesn't replace them.
  expect(screen.getByTestId('missing-form')).toBeTruthy();
  // A form that is already gone offers nothing to delete.
  expect(screen.queryByText('حذف')).toBeNull();
});

it('asks before typed answers are discarded, but not if there are only prefilled ones', async () => {
  const user = await open();
  await user.type(screen.getByLabelText('الأدوية'), 'وارفارين');
  await user.click(screen.getByTestId('layer-close-button'));
  await user.click(await screen.findByText('متابعة التعديل'));
  expect(onClose).not.toHaveBeenCalled();
  // With the field empty again, the form equals its initial values. The prefilled name and gender
  // are part of those, so closing needs no question.
  await user.clear(screen.getByLabelText('الأدوية'));
  await user.click(screen.getByTestId('layer-close-button'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
});

it('asks before it deletes a form', async () => {
  const user = await open();
  await user.click(screen.getByTestId('delete-filled-form'));
  // The first press only asks; the row must still be there.
  expect(await stored()).toBeTruthy();
  // The footer and the confirmation both have a button of this name, and the last one belongs to
  // the confirmation.
  await user.click((await screen.findAllByRole('button', { name: 'حذف' })).at(-1) as HTMLElement);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(await stored()).toBeUndefined();
  // While it is closing, the layer still shows the form.
  await clinic.sync();
  // The id hasn't changed yet, as in the moment between deletion and closing. The viewer has
  // stopped following the row, so it doesn't report the form as missing.
  expect(screen.queryByTestId('missing-form')).toBeNull();
});

it('stays open with the reason when nothing could be stored', async () => {
  const user = await open();
  await user.type(screen.getByLabelText('الحساسية'), 'بنسلين');
  // Makes the save fail in the database itself. Dropping it as a table fails if it is a view,
  // which is then dropped instead.
  await clinic.db.schema
    .dropTable('filled_forms')
    .execute()
    .catch(() => clinic.db.schema.dropView('filled_forms').execute());
  await user.click(press('حفظ النموذج'));
  expect((await screen.findByTestId('form-error')).textContent).toContain('تعذّر حفظ النموذج');
  expect(onClose).not.toHaveBeenCalled();
});

// The last column says whether the form can still be deleted. Without the right to edit it can't,
// and a missing form has nothing to delete; an unreadable one stays deletable for those who may
// edit.
it.each([
  ['an archived patient', { isArchived: true }, false],
  ['a member without the right', { refused: 'patients.edit' }, false],
  ['a form that nobody can read', { id: 'unreadable' }, true],
  ['a form that is not there', { id: 'gone' }, false],
])('is read-only for %s', async (_, { refused, ...options }: Record<string, unknown>, isDeletable) => {
  // Taken away before the viewer is shown, so that it is read-only from its first render.
  if (refused) clinic.refused.add(refused as string);
  await open(options);
  expect(screen.queryByRole('textbox')).toBeNull();
  expect(screen.queryByText('حفظ النموذج')).toBeNull();
  expect(screen.queryByText('اعتماد النموذج')).toBeNull();
  expect(screen.queryByTestId('delete-filled-form') !== null).toBe(isDeletable);
  expect(screen.getByTestId('close-filled-form')).toBeTruthy();
});
