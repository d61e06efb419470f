/*
 * Mounts the question editor in a form within a test clinic, drives it by clicks and keys, and
 * compares the form's values with what those steps should give. `open` renders the form and
 * returns helpers that act on the screen or read the form's state. Three tests go through adding a
 * question, then moving, removing and editing, then suggestions with the server's answer mocked.
 * The clinic is opened anew before a test and closed after it.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import type { FormApi } from 'final-form';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { toasts$ } from '#/components/toast';
import { trpc } from '#/library/api/trpc';
import { devFeatureFlags$ } from '#/library/flags/devFeatureFlags';
import type { EditableItem, TemplateFormValues } from '#/records/intakeForms/templates/EditableItem';
import { openTestClinic } from '#test/openTestClinic';
import { QuestionnaireItemEditor } from './QuestionnaireItemEditor';

// Vitest hoists this above the imports, so the editor's own hook gets the mock too. It holds a
// single procedure: rendered code that reaches for another one through `trpc` fails on undefined.
vi.mock('#/library/api/trpc', () => ({ trpc: { ai: { suggestFormFields: { mutate: vi.fn() } } } }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  // The flag is set outside the clinic, so closing the clinic isn't relied on to reset it. The
  // suggestion test expects it to be off at its start.
  devFeatureFlags$.enable_ai_suggestions_in_intake_forms.set(false);
});

/**
 * Has the defaults of `createItem`, but a fixed id that also serves as the text. `more` is spread
 * last, so `question('c', { text: '' })` has the id c and no text.
 */
const question = (linkId: string, more: Partial<EditableItem> = {}): EditableItem => ({
  linkId,
  text: linkId,
  type: 'string',
  required: false,
  options: [],
  ...more,
});

/**
 * `useForm` works only below the form, so this component renders there and hands the form's API
 * out through an object that the test holds.
 */
const KeepForm = ({ kept }: { kept: { form: FormApi<TemplateFormValues> } }) => {
  kept.form = useForm<TemplateFormValues>();
  return null;
};

const onSubmit = vi.fn();
const open = async (items: readonly EditableItem[], name = 'استمارة') => {
  // The mock is shared by the tests, and calls from an earlier one would spoil the check that
  // nothing was submitted.
  onSubmit.mockClear();
  const kept = {} as { form: FormApi<TemplateFormValues> };
  const user = await clinic.show(
    <EnhancedForm initialValues={{ name, items }} onSubmit={onSubmit}>
      <KeepForm kept={kept} />
      <TextField<TemplateFormValues> name="name" label="الاسم" testID="name" />
      <QuestionnaireItemEditor fieldArrayName="items" formType="patient" />
    </EnhancedForm>,
  );
  // `KeepForm` fills `kept` while it renders, so this can't be read before `show` has resolved.
  const { form } = kept;
  const press = (testID: string) => user.click(screen.getByTestId(testID));
  const type = (testID: string, text: string) => user.type(screen.getByTestId(testID), text);
  // The arrow keys start from the current type and follow the order of ANSWER_TYPES. Seven steps
  // down from 'string' at index 0 reach 'choice' at 7, and two steps up from there reach 'date' at
  // 5. A change to that list's order changes what the tests choose.
  const chooseType = async (...keys: string[]) => {
    await press('question-type');
    await user.keyboard(`${keys.map((key) => `{${key}}`).join('')}{Enter}`);
  };
  // The handle's menu is opened once and stays open between the moves, so one Escape at the end
  // closes it.
  const moveUp = async (id: string, places: number) => {
    await press(`handle-${id}`);
    for (let place = 0; place < places; place++) await user.click(await screen.findByText('نقل لأعلى'));
    await user.keyboard('{Escape}');
  };
  return { form, press, type, chooseType, moveUp, readItems: () => form.getState().values.items };
};

it('adds a question with options to choose from', async () => {
  const { form, press, type, chooseType, readItems } = await open([]);
  await press('add-question');
  expect(document.activeElement).toBe(screen.getByTestId('question-text'));
  expect(screen.getByTestId('add-question').getAttribute('aria-disabled')).toBe('true');
  await type('question-text', 'التدخين');
  await chooseType(...Array(7).fill('ArrowDown'));
  await screen.findByText('أضف خيارًا واحدًا على الأقل');
  await press('add-option');
  expect(document.activeElement).toBe(screen.getByTestId('option-0'));
  // The two spaces are deliberate: the code joins the words with one hyphen, 'not-at-all', while
  // the display keeps both spaces.
  await type('option-0', 'Not  at all');
  await press('add-option');
  await press('add-option');
  // Of the options 0, 1 and 2, the middle one goes and the last takes its index. The next text is
  // therefore typed into 'option-1'.
  await press('delete-option-1');
  expect(document.activeElement).toBe(screen.getByTestId('add-option'));
  await type('option-1', 'كل يوم');
  await press('question-required');
  // The list as a whole has to count as a changed field, which depends on `useEditableItems`
  // registering it under its name.
  expect(form.getState().dirtyFields).toMatchObject({ items: true });

  // Enter closes the question, and doesn't submit the form.
  await type('question-text', '؟{Enter}');
  await screen.findByText('التدخين؟');
  expect(onSubmit).not.toHaveBeenCalled();
  // The focus returns to the row's edit button after the editor has closed, hence the wait. The id
  // is random, hence the pattern.
  await waitFor(() => expect(document.activeElement).toBe(screen.getByTestId(/^edit-question/)));
  const options = [
    { code: 'not-at-all', display: 'Not  at all' },
    { code: 'كل-يوم', display: 'كل يوم' },
  ];
  expect(readItems()).toEqual([
    { linkId: expect.stringMatching(/^q-[\da-f-]{36}$/), text: 'التدخين؟', type: 'choice', required: true, options },
  ]);
});

it('moves, removes and edits questions, and keeps their properties that it does not show', async () => {
  // `stored` has properties that the editor doesn't show. It has to come back untouched, so its
  // type still says 'choice' after the question itself became a 'date'.
  const stored = { linkId: 'b', type: 'choice', enableWhen: [] };
  const options = [{ code: 'yes', display: 'نعم', storedCode: 'yes' }];
  const { press, type, chooseType, moveUp, readItems } = await open([
    question('a'),
    question('b', { type: 'choice', options, stored }),
    question('c', { type: 'reference', text: '' }),
    question('d'),
  ]);
  // 'reference' isn't among ANSWER_TYPES, so the row shows the type's key. The empty text of the
  // same question gives the placeholder name looked for next.
  screen.getByText('reference');
  screen.getByText('حقل غير مُسمّى');
  await press('edit-question-a');
  await press('edit-question-b');
  expect(screen.getAllByTestId('question-editor')).toHaveLength(1);
  await type('option-0', '!');
  // Turns a, b, c, d into c, a, b, d, which shifts the open question b from index 1 to 2.
  await moveUp('c', 2);
  // The open question has another index now, and its fields have other names.
  await chooseType('ArrowUp', 'ArrowUp');
  // Removing another question has to leave the open one open.
  await press('delete-question-a');
  screen.getByTestId('question-editor');
  await press('close-question');
  // The new display gives the option a new code, while `storedCode` keeps the old one. The options
  // also outlast the change to a type that has none.
  expect(readItems()).toEqual([
    question('c', { type: 'reference', text: '' }),
    question('b', { type: 'date', options: [{ code: 'نعم!', display: 'نعم!', storedCode: 'yes' }], stored }),
    question('d'),
  ]);
  await press('edit-question-b');
  await press('delete-question');
  expect(screen.queryByTestId('question-editor')).toBeNull();
  expect(readItems().map(({ linkId }) => linkId)).toEqual(['c', 'd']);
  // The removed b stood between c and d, and the focus goes to the one that followed it.
  expect(document.activeElement).toBe(screen.getByTestId('edit-question-d'));
});

it('appends suggested questions, once the form has a name', async () => {
  // A name of one space counts as no name. The space stays in the field, which is why the request
  // further down has it before the typed word.
  const { press, type, readItems } = await open([question('a')], ' ');
  expect(screen.queryByTestId('suggest-questions')).toBeNull();
  await act(async () => devFeatureFlags$.enable_ai_suggestions_in_intake_forms.set(true));
  const button = await screen.findByTestId('suggest-questions');
  expect(button.getAttribute('aria-disabled')).toBe('true');
  await type('name', 'الصحّة');
  await screen.findByText(/^\u200fOrvitex/);

  const mutate = vi.mocked(trpc.ai.suggestFormFields.mutate);
  const isIdle = () => waitFor(() => expect(button.getAttribute('aria-busy')).toBe('false'));
  // An error with this message is reported as a missing connection, not as a failure of the
  // server.
  mutate.mockRejectedValueOnce(new TRPCClientError('Failed to fetch'));
  await press('suggest-questions');
  await isIdle();
  expect(toasts$.peek()).toMatchObject([{ text: 'يلزم الاتصال بالإنترنت لاقتراح الأسئلة.' }]);
  mutate.mockResolvedValueOnce({ suggestions: [] });
  await press('suggest-questions');
  await isIdle();
  // Toasts pile up in the list, so the empty object stands for the one from the failed request.
  expect(toasts$.peek()).toMatchObject([{}, { text: 'لا أسئلة أخرى لاقتراحها' }]);
  expect(readItems()).toHaveLength(1);

  const valueCoding = { code: 'لا', display: 'لا' };
  // The first suggestion has the text of an existing question and is appended all the same. The
  // second leaves out `required`, which becomes false.
  const suggestions = [
    { text: 'a', type: 'boolean', required: true },
    { text: 'التدخين', type: 'choice', answerOption: [{ valueCoding }] },
  ];
  mutate.mockResolvedValueOnce({ suggestions });
  await press('suggest-questions');
  await screen.findByText('التدخين');
  expect(mutate).toHaveBeenLastCalledWith({
    organizationId: 'clinic',
    templateName: ' الصحّة',
    formType: 'patient',
    existingFields: [{ text: 'a', type: 'string' }],
    locale: 'ar-SY-u-nu-latn',
  });
  // Spread after `question(...)` below, so that the pattern replaces the fixed id: added questions
  // get ids of their own.
  const linkId = expect.stringMatching(/^q-/);
  expect(readItems()).toEqual([
    question('a'),
    { ...question('a', { type: 'boolean', required: true }), linkId },
    { ...question('التدخين', { type: 'choice', options: [valueCoding] }), linkId },
  ]);
});
