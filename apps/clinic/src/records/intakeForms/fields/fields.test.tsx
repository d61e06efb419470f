/*
 * Tests the questions as a user meets them, rendered in a form, answered and saved. `open` renders
 * the given items and returns the means to act on them; the tests then look at what reaches `save`
 * or at what is on the screen. Values pass through `readAnswers` before `save`, so expected
 * answers go by `linkId` and not by field name. The locale writes Arabic digits, which is why
 * numbers are typed and compared in them.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useForm } from 'react-final-form';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { Footer } from '#/components/forms/fieldKit/FormLayer';
import { REQUIRED_ERROR } from '#/components/forms/validators';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { windowMetrics } from '#test/windowMetrics';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { BROKEN_NUMBER_ERROR, findUnanswered, NO_NUMBER_ERROR, readAnswers } from './askedQuestions';
import { QuestionnaireItems } from './QuestionnaireItems';

afterEach(cleanup);

/**
 * Replaces the form's values from outside: `initialize` sets them without any field having called
 * its own `onChange`.
 */
function AnswerElsewhere({ values }: { values: ResponseValues }) {
  const form = useForm();
  return (
    <Button onPress={() => form.initialize(values)}>
      <ButtonText>جهاز آخر</ButtonText>
    </Button>
  );
}

/**
 * `isFinal` makes submitting demand the required answers, and `elsewhere` holds the values that
 * the button of `AnswerElsewhere` puts into the form.
 */
type Options = { values?: ResponseValues; readOnly?: boolean; isFinal?: boolean; elsewhere?: ResponseValues };
const open = (item: readonly QuestionnaireItem[], { values = {}, readOnly, isFinal, elsewhere = {} }: Options = {}) => {
  const questionnaire = { resourceType: 'Questionnaire', status: 'active', title: 'استمارة', item } as const;
  const save = vi.fn();
  // Missing answers are returned to the form as errors by field name, and `save` isn't reached.
  // Without `isFinal`, required questions may stay empty.
  const submit = (entered: ResponseValues) => {
    const unanswered = isFinal ? findUnanswered(questionnaire, entered) : {};
    if (Object.keys(unanswered).length > 0) return unanswered;
    return save(readAnswers(questionnaire, entered));
  };
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-arab">
        <EnhancedForm initialValues={values} onSubmit={submit}>
          <QuestionnaireItems questionnaire={questionnaire} readOnly={readOnly} />
          <AnswerElsewhere values={elsewhere} />
          <Footer />
        </EnhancedForm>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const user = userEvent.setup();
  // Only clicks. Tests that expect no save use this, since `saved` would wait for one in vain.
  const press = () => user.click(screen.getByTestId('form-save'));
  // Gives the answers of the latest save. Once `save` has been called, the wait ends at once, so a
  // second call in the same test might return the earlier answers.
  const saved = async () => {
    await press();
    await waitFor(() => expect(save).toHaveBeenCalled());
    return save.mock.lastCall?.[0];
  };
  return { user, save, press, saved };
};

/**
 * One option has a code and one is plain text. The first is stored as "pen" and shown by its
 * `display`; the second is stored and shown as the same text.
 */
const answerOption = [{ valueCoding: { code: 'pen', display: 'بنسلين' } }, { valueString: 'لاتكس' }];
const allergy = { linkId: 'allergy', text: 'حساسية؟', type: 'open-choice', answerOption };

// Includes a type without a field of its own, `quantity`, and the ids "1.2" and "7" inside a
// group. Their answers must come back flat, under exactly these ids.
it('returns every type of answer as it is stored', async () => {
  const { user, save, saved } = open([
    { linkId: 'chronic', text: 'أمراض مزمنة؟', type: 'boolean', required: true },
    allergy,
    { linkId: 'drugs', text: 'كم دواء؟', type: 'integer' },
    { linkId: 'weight', text: 'الوزن', type: 'decimal' },
    // Without any option it is answered in words.
    { linkId: 'smokes', text: 'التدخين', type: 'choice', required: true },
    {
      linkId: 'more',
      type: 'group',
      item: [
        { linkId: '1.2', text: 'ملاحظات', type: 'quantity' },
        { linkId: '7', text: 'السبب', type: 'text' },
      ],
    },
  ]);
  await user.click(screen.getByRole('radio', { name: 'لا' }));
  // This option only opens the text box. Its own value must not turn up in the saved answers, just
  // the words typed next.
  await user.click(screen.getByRole('radio', { name: 'أخرى' }));
  await user.type(screen.getByPlaceholderText('أدخل إجابتك'), 'أسبرين');
  // The digit has to arrive as the number 3. Enter would submit a form with a single-line field,
  // and the count of saves at the end shows that it didn't.
  await user.type(screen.getByLabelText('كم دواء؟'), '٣{Enter}');
  // After the third character the text already reads as 72. The box must keep the decimal mark
  // nevertheless, or the last digit would make it 725.
  await user.type(screen.getByLabelText('الوزن'), '٧٢٫٥');
  await user.type(screen.getByLabelText('التدخين'), 'أحيانًا');
  await user.type(screen.getByLabelText('ملاحظات'), 'لا شيء');
  await user.type(screen.getByLabelText('السبب'), 'ألم');
  const more = { smokes: 'أحيانًا', '1.2': 'لا شيء', '7': 'ألم' };
  const answers = { chronic: false, allergy: 'أسبرين', drugs: 3, weight: 72.5, ...more };
  expect(await saved()).toEqual(answers);
  // Enter in a line had saved nothing.
  expect(save).toHaveBeenCalledOnce();
});

// The second text is a number, 2.5, but no whole one, so it gets another error than the texts that
// can't be read at all.
it.each([
  ['integer', 'لا أعرف', NO_NUMBER_ERROR],
  ['integer', '٢٫٥', BROKEN_NUMBER_ERROR],
  ['decimal', '1.2.3', NO_NUMBER_ERROR],
])('keeps typed text that is no %s ("%s"), and shows the error: %s', async (type, typed, error) => {
  const { user, save, press } = open([{ linkId: 'q', text: 'كم؟', type }]);
  await user.type(screen.getByLabelText('كم؟'), typed);
  await press();
  await screen.findByText(error);
  // The second text was stored as the number 2.5, and still has to appear just as it was typed.
  expect(screen.getByLabelText<HTMLInputElement>('كم؟').value).toBe(typed);
  // `isFinal` isn't set here, so it is the validation by `findFaults` that holds back the save.
  expect(save).not.toHaveBeenCalled();
});

it('focuses the first required question without an answer, even one with options, and shows the error', async () => {
  isMouseDrivenUi$.set(true);
  // The setting is shared by all tests here, so it is put back even if an expectation fails.
  onTestFinished(() => isMouseDrivenUi$.set(false));
  // The first question is empty too, but optional: the focus has to pass it by and land on the
  // options of the second.
  const { user, save, press, saved } = open(
    [
      { linkId: 'name', text: 'المهنة', type: 'string' },
      { ...allergy, required: true },
    ],
    { isFinal: true },
  );
  await press();
  const group = screen.getByRole('radiogroup', { name: 'حساسية؟' });
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('radio', { name: 'بنسلين' })));
  expect([group.getAttribute('aria-invalid'), group.getAttribute('aria-required')]).toEqual(['true', 'true']);
  // The attribute is looked up as a single id, so this finds the error only if nothing else
  // describes the group.
  const described = document.getElementById(group.getAttribute('aria-describedby') ?? '');
  expect(described?.textContent).toBe(REQUIRED_ERROR);
  expect(save).not.toHaveBeenCalled();
  // An answer lifts the error of the failed attempt, and the same form can then be saved.
  await user.click(screen.getByRole('radio', { name: 'بنسلين' }));
  expect(await saved()).toEqual({ allergy: 'pen' });
});

it('keeps what was typed while its question is hidden, and can clear an optional answer', async () => {
  const { user, saved } = open([
    { linkId: 'chronic', text: 'أمراض مزمنة؟', type: 'boolean' },
    {
      linkId: 'which',
      text: 'ما هي؟',
      type: 'string',
      enableWhen: [{ question: 'chronic', operator: '=', answerBoolean: true }],
    },
  ]);
  await user.click(screen.getByRole('radio', { name: 'نعم' }));
  await user.type(screen.getByLabelText('ما هي؟'), 'سكّري');
  // `getByText` fails on more than one match, so this also shows that the text question has no
  // such button. Clearing stores null, with which the condition of `which` no longer holds.
  await user.click(screen.getByText('مسح الإجابة'));
  expect(screen.queryByLabelText('ما هي؟')).toBeNull();
  // The hidden answer is left out of what is stored, although the form keeps it, as the last step
  // shows.
  expect(await saved()).toEqual({ chronic: null });
  await user.click(screen.getByRole('radio', { name: 'نعم' }));
  expect(screen.getByLabelText<HTMLInputElement>('ما هي؟').value).toBe('سكّري');
});

it('takes over a typed answer from another device, and stays with typing when the text equals an option', async () => {
  const { user } = open([allergy], { elsewhere: { allergy: 'أسبرين' } });
  // The new answer is none of the options, and no one chose "other" here. The field has to open
  // its text box by itself when the value changes from outside.
  await user.click(screen.getByText('جهاز آخر'));
  const words = screen.getByPlaceholderText<HTMLInputElement>('أدخل إجابتك');
  expect(words.value).toBe('أسبرين');
  // An empty text must not close the box either, or there would be nothing left to type into.
  await user.clear(words);
  // On the way, the text is exactly that of the second option. The box has to stay, since typing
  // sets the mode together with the text.
  await user.type(words, 'لاتكس وقطن');
  expect(words.value).toBe('لاتكس وقطن');
  // Choosing the option itself, unlike typing its text, does leave the typing mode.
  await user.click(screen.getByRole('radio', { name: 'لاتكس' }));
  expect(screen.queryByPlaceholderText('أدخل إجابتك')).toBeNull();
});

// The required question is the last of 41. Its error comes from `findUnanswered`, which goes
// through the questionnaire and not through the rendered fields, so it is found however few of
// them are drawn.
it('renders all questions of a long form, and also requires those that are not rendered yet', async () => {
  const long = Array.from({ length: 40 }, (_, index) => ({ linkId: `q${index}`, text: `س${index}`, type: 'string' }));
  const { save, press } = open([...long, { linkId: 'last', text: 'التوقيع', type: 'string', required: true }], {
    isFinal: true,
  });
  await press();
  // Waits until the drawing has got as far as the last question.
  await screen.findByLabelText('التوقيع');
  expect(save).not.toHaveBeenCalled();
  expect(screen.getAllByRole('textbox')).toHaveLength(41);
});

// The second answer is none of its options and is shown as it was stored, while "pen" has to
// appear as its label.
it('shows each answer in a read-only form, even one that is none of the options, and says where there is none', async () => {
  open(
    [
      allergy,
      { linkId: 'smokes', text: 'التدخين', type: 'choice', answerOption },
      { linkId: 'dose', text: 'الجرعة', type: 'decimal' },
      { linkId: 'last', text: 'آخر زيارة', type: 'date' },
      { linkId: 'job', text: 'المهنة', type: 'string', required: true },
    ],
    { readOnly: true, values: { allergy: 'pen', smokes: 'غليون', dose: 0.0005, last: '2025-06-03' } },
  );
  // Only what a screen reader tells is compared.
  for (const element of document.querySelectorAll('[aria-hidden="true"]')) element.remove();
  expect(screen.getByText('حساسية؟').parentElement?.textContent).toBe('حساسية؟بنسلين');
  expect(screen.getByText('التدخين').parentElement?.textContent).toBe('التدخينغليون');
  // The three decimals that `Intl.NumberFormat` keeps by default would not do for a dose of
  // 0.0005.
  expect(screen.getByText('الجرعة').parentElement?.textContent).toBe('الجرعة٠٫٠٠٠٥');
  expect(screen.getByText('آخر زيارة').parentElement?.textContent).toBe('آخر زيارة٣ حزيران ٢٠٢٥');
  // An empty answer is put into words, so that it can't be mistaken for one that failed to load.
  expect(screen.getByText('المهنة').parentElement?.textContent).toBe('المهنةبلا إجابة');
});
