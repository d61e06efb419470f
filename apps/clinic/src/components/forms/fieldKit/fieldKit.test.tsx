/*
 * Drives rendered forms as a user would, by typing, pressing keys and clicking, and then looks at
 * the messages, the focus and the values that reach `onSubmit`. Many tests share a payment screen,
 * rendered by `open`, and two share a visit screen; the others render a form of their own or call
 * a validator directly. Saves and checks are often held back by promises that the test resolves
 * itself, so that input can arrive in between. `isMouseDrivenUi$` and `questions$` live outside
 * the rendered tree, so a test that changes them has to put them back.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { questions$ } from '#/device/alert/questions';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { Temporal } from '#/utils/plainDates';
import { windowMetrics } from '#test/windowMetrics';
import { required, TOO_LONG_ERROR } from '../validators';
import { AmountCurrencyField } from './AmountCurrencyField';
import { PlainDateTimeField } from './dateFields';
import { EnhancedForm, FORM_ERROR, type FormValues } from './EnhancedForm';
import { Footer, FormLayer } from './FormLayer';
import { FormStep } from './FormStep';
import { fillIn } from './fillIn';
import { useFormWarning } from './formWarnings';
import { PhoneNumberArrayField, validatePhoneList } from './phoneFields';
import { TextAreaField, TextField } from './textFields';
import { useFormValue } from './useFormValue';
import { NumberInputField } from './valueFields';

// The tests repeat the same labels and test IDs. A screen left over from an earlier test would
// make `getBy…` find several matches and throw.
afterEach(cleanup);

/**
 * One wallet for each of two currencies, so that a payment can be given a wallet that doesn't
 * match its currency.
 */
const wallets = [
  { id: 'safe', name: 'الخزنة', currency: 'USD', archived: false },
  { id: 'euro', name: 'صندوق اليورو', currency: 'EUR', archived: false },
];

/** Checked by TypeScript only: what is typed under a wrong name would never be stored. */
export const REFUSED_NAMES = [
  // @ts-expect-error The form has no value of this name.
  <TextField<{ notes?: string }> key="misspelt" name="note" />,
  // @ts-expect-error A field that doesn't say whose values the form holds takes no name at all.
  <TextField key="nobody's" name="notes" />,
];

type ScreenProps = { onSubmit: (values: object) => unknown; initialValues: object; onClose: () => void };
/**
 * Only the name is required, so tests about something else start with a name, which would
 * otherwise stop the save. Every render creates a new object of initial values with a new `labels`
 * array, equal to the former but not identical; `redraw` relies on that.
 */
const Payment = ({ onSubmit, initialValues, onClose }: ScreenProps) => (
  <SafeAreaProvider initialMetrics={windowMetrics}>
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <EnhancedForm onSubmit={onSubmit} initialValues={{ labels: [], ...initialValues }}>
        <TextField<FormValues> name="name" label="الاسم" validate={required} />
        <TextField<FormValues> name="notes" label="ملاحظة" />
        <TextAreaField<FormValues> name="story" label="القصة" />
        <AmountCurrencyField<FormValues>
          label="المبلغ"
          amountName="amount"
          currencyName="currency"
          wallet={{ name: 'wallet', wallets, defaultWalletKey: (code) => `default:${code}` }}
        />
        <Footer onClose={onClose} />
      </EnhancedForm>
    </LocaleProvider>
  </SafeAreaProvider>
);

/**
 * `onClose` is a mock that removes nothing, so the fields can still be examined after the form has
 * asked to be closed.
 */
const open = (onSubmit: ScreenProps['onSubmit'], initialValues: object = {}) => {
  const onClose = vi.fn();
  const element = () => <Payment {...{ onSubmit, initialValues, onClose }} />;
  const { rerender } = render(element());
  return {
    onClose,
    user: userEvent.setup(),
    // Calls `element` again, since React may skip rendering when it is given the very same
    // element.
    redraw: () => rerender(element()),
    save: screen.getByTestId('form-save'),
  };
};

// Neither field is marked as required by a prop of its own: the only difference between them is
// `validate={required}`.
it('tells screen readers which fields are required', () => {
  open(vi.fn());
  const isNeeded = (label: string) => screen.getByLabelText(label).getAttribute('aria-required') === 'true';
  expect([isNeeded('الاسم'), isNeeded('ملاحظة')]).toEqual([true, false]);
});

// Enter doesn't move the focus, so the message can't depend on leaving the field. It has to go as
// soon as something is typed, not at the next attempt to save.
it('shows a missing value also in the field where Enter was pressed, until it is entered', async () => {
  const saved = vi.fn(async () => undefined);
  const { user } = open(saved);
  await user.type(screen.getByLabelText('الاسم'), '{Enter}');
  screen.getByText('هذا الحقل إجباريّ');
  expect(document.activeElement).toBe(screen.getByLabelText('الاسم'));
  await user.keyboard('هبة');
  expect(screen.queryByText('هذا الحقل إجباريّ')).toBeNull();
  await user.keyboard('{Enter}');
  await waitFor(() => expect(saved).toHaveBeenCalledOnce());
});

it('shows a field’s error on blur only if something was changed in it', async () => {
  const { user } = open(vi.fn());
  const name = screen.getByLabelText('الاسم');
  await user.click(name);
  await user.click(screen.getByLabelText('ملاحظة'));
  expect(screen.queryByText('هذا الحقل إجباريّ')).toBeNull();
  // A letter is typed and deleted again, so the value ends as empty as it began. It still counts
  // as changed, but the message waits until the field is left.
  await user.type(name, 'ه{Backspace}');
  expect(screen.queryByText('هذا الحقل إجباريّ')).toBeNull();
  await user.click(screen.getByLabelText('ملاحظة'));
  await screen.findByText('هذا الحقل إجباريّ');
});

it('shows and focuses a missing value when saving, and saves once when all are valid', async () => {
  isMouseDrivenUi$.set(true);
  // Registered before the first expectation, so the setting is put back even if the test fails.
  onTestFinished(() => isMouseDrivenUi$.set(false));
  const saved = vi.fn(async () => undefined);
  const { user, save, onClose } = open(saved);
  await user.click(save);
  const message = screen.getByText('هذا الحقل إجباريّ');
  // The message has to be inside the element that `aria-describedby` names; being visible near the
  // field wouldn't connect the two for a screen reader.
  const described = screen.getByLabelText('الاسم').getAttribute('aria-describedby') ?? '';
  expect(document.getElementById(described)?.contains(message)).toBe(true);
  expect(saved).not.toHaveBeenCalled();
  await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('الاسم')));
  await user.keyboard('هبة');
  // A double click presses the button twice, yet only one save may follow.
  await user.dblClick(save);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(saved).toHaveBeenCalledOnce();
});

it('saves once by Enter in a line of text, as by a press', async () => {
  let finish = () => {};
  // The save stays pending until `finish` is called, so the second Enter arrives while the first
  // save is still running. Comparing the whole list of calls below also proves that there was just
  // one.
  const saved = vi.fn((_values: object) => new Promise<void>((resolve) => (finish = resolve)));
  const { user, onClose } = open(saved);
  await user.type(screen.getByLabelText('الاسم'), 'هبة{Enter}{Enter}');
  finish();
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(saved.mock.calls.map(([values]) => values)).toMatchObject([{ name: 'هبة' }]);
});

/**
 * Stands for a form that fills in a value by itself. It goes through `fillIn`, which sets its
 * values apart from what the user enters.
 */
const ChairFinder = () => {
  const form = useForm();
  return <Button testID="find-chair" onPress={() => fillIn(form, { chair: 2 })} />;
};

// Plays three attempts: a name that the check refuses, its correction saved while the check is
// still running, and a press followed by more typing. The last must not save a half-typed name, so
// "هبة خل" may not be among the saved values.
it.each(['press', 'Enter'])('saves a correction while its check runs, not what is typed after: by %s', async (way) => {
  const checks: (() => void)[] = [];
  const saved = vi.fn(async (_values: object) => undefined);
  // Each check remembers the name it was started with and answers only when the test lets it. "هب"
  // is taken; any other name passes.
  const validate = ({ name }: FormValues) =>
    new Promise<object>((resolve) => checks.push(() => resolve(name === 'هب' ? { name: 'اسم محجوز' } : {})));
  // `splice(0)` empties the list while handing out its checks, so each is answered once, and those
  // started later stay pending until the next call.
  const finish = async () => {
    for (const check of checks.splice(0)) check();
  };
  render(
    <EnhancedForm onSubmit={saved} validate={validate}>
      <ChairFinder />
      <TextField<FormValues> name="name" label="الاسم" />
      <Footer />
    </EnhancedForm>,
  );
  const user = userEvent.setup();
  // Enter goes to whatever has the focus, which is the name field after typing; a click moves the
  // focus to the button.
  const save = () => (way === 'Enter' ? user.keyboard('{Enter}') : user.click(screen.getByTestId('form-save')));
  await user.type(screen.getByLabelText('الاسم'), 'هب');
  await save();
  await finish();
  await screen.findByText('اسم محجوز');
  await user.type(screen.getByLabelText('الاسم'), 'ة');
  await save();
  await finish();
  await waitFor(() => expect(saved).toHaveBeenCalledOnce());
  // This press is overtaken by the typing that follows, before its check has been answered. It
  // must come to nothing, and the full name needs the press further down.
  await save();
  await user.type(screen.getByLabelText('الاسم'), ' خل');
  await finish();
  await user.keyboard('يل');
  await save();
  // What the form fills in by itself is no reason to press again.
  fireEvent.click(screen.getByTestId('find-chair'));
  // `fillIn` adds the chair to the form and also to the values that `staysDuring` compares
  // afterwards. Both sides agree, so the save goes on and includes the chair.
  await finish();
  await waitFor(() => expect(saved).toHaveBeenCalledTimes(2));
  expect(saved.mock.calls.map(([values]) => values)).toEqual([{ name: 'هبة' }, { name: 'هبة خليل', chair: 2 }]);
});

// The events are fired directly because `isComposing` and `repeat` have to be set on the key press
// itself.
it.each<[string, string, KeyboardEventInit]>([
  ['in a text of several lines', 'القصة', {}],
  ['in a word that is still being composed', 'الاسم', { isComposing: true }],
  ['that is held down', 'الاسم', { repeat: true }],
])('saves nothing by an Enter %s', async (_, label, event) => {
  const saved = vi.fn(async () => undefined);
  const { onClose, user, save } = open(saved, { name: 'هبة' });
  fireEvent.keyDown(screen.getByLabelText(label), { key: 'Enter', ...event });
  // That nothing happened can't be waited for, so a normal press saves afterwards. If the Enter
  // had saved as well, the count would be two.
  await user.click(save);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(saved).toHaveBeenCalledOnce();
});

/**
 * Warns about the hour "9" only. An empty text counts as no warning, so the hook can be called on
 * every render, as React demands.
 */
function TakenHour() {
  const isTaken = useFormValue<string>('hour') === '9';
  useFormWarning(isTaken ? 'الساعة محجوزة' : '');
  return isTaken && <Text>الساعة محجوزة</Text>;
}

it('ignores Enter while a warning is too new to have been read', async () => {
  // Only `Date` is faked and stands still until it is advanced. `setTimeout` stays real, because
  // `hasUnseenWarning` pauses before it decides and would otherwise never go on.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const saved = vi.fn(async () => undefined);
  render(
    <EnhancedForm onSubmit={saved}>
      <TextField<FormValues> name="hour" label="الساعة" />
      <TakenHour />
    </EnhancedForm>,
  );
  const user = userEvent.setup();
  // `hasUnseenWarning` takes one step of 20 ms when no check is pending. Waiting 50 ms gives a
  // wrong save the time to show up before the test looks for it.
  const press = async () => {
    await user.type(screen.getByLabelText('الساعة'), '{Enter}');
    await new Promise((resolve) => setTimeout(resolve, 50));
  };
  await user.type(screen.getByLabelText('الساعة'), '9');
  await press();
  screen.getByText('الساعة محجوزة');
  expect(saved).not.toHaveBeenCalled();
  // The warning is now 2000 ms old at the next Enter, more than the 1000 ms below which it counts
  // as unseen. Before, its age was 0 ms.
  vi.advanceTimersByTime(2000);
  await press();
  expect(saved).toHaveBeenCalledOnce();
});

it('shows that a text is too long, without cutting it', async () => {
  const saved = vi.fn(async () => undefined);
  const { user, save, onClose } = open(saved, { name: 'هبة' });
  const note = screen.getByLabelText<HTMLInputElement>('ملاحظة');
  await user.click(note);
  // Pasted in one go, one character over the limit. Deleting that character below leaves exactly
  // `MAX_TEXT_LENGTH`, which is accepted: the limit itself is allowed.
  await user.paste('ا'.repeat(MAX_TEXT_LENGTH + 1));
  await user.click(save);
  await screen.findByText(TOO_LONG_ERROR);
  expect(saved).not.toHaveBeenCalled();
  expect(note.value).toHaveLength(MAX_TEXT_LENGTH + 1);
  await user.type(note, '{Backspace}');
  await user.click(save);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
});

it('stays open with what was typed when saving is refused or fails', async () => {
  // The two ways to fail: an answer with `FORM_ERROR`, whose text is shown, and a rejected
  // promise. They are functions so that the rejection only arises when the form is there to handle
  // it. `shift` uses them up in this order.
  const answers = [async () => ({ [FORM_ERROR]: 'لا تملك الصلاحية' }), () => Promise.reject(new Error('disk'))];
  const { user, save, onClose } = open(() => answers.shift()?.(), { name: 'هبة' });
  await user.click(save);
  await screen.findByText('لا تملك الصلاحية');
  await user.click(save);
  await screen.findByText(/تعذّر الحفظ/);
  expect((screen.getByLabelText('الاسم') as HTMLInputElement).value).toBe('هبة');
  expect(onClose).not.toHaveBeenCalled();
});

it('hides a former refusal when a later attempt fails in a field’s validation', async () => {
  const { user, save } = open(async () => ({ [FORM_ERROR]: 'لا تملك الصلاحية' }), { name: 'هبة' });
  await user.click(save);
  await screen.findByText('لا تملك الصلاحية');
  // The second attempt stops at the empty name and never gets to `onSubmit`, so no new answer from
  // there could replace the old refusal.
  await user.clear(screen.getByLabelText('الاسم'));
  await user.keyboard('{Enter}');
  await screen.findByText('هذا الحقل إجباريّ');
  expect(screen.queryByText('لا تملك الصلاحية')).toBeNull();
});

it('neither changes nor closes while it is being saved, and closes without a question afterwards', async () => {
  let finish = () => {};
  const onSubmit = () =>
    new Promise<void>((resolve) => {
      // Lets the test decide when the save ends; until then, the form has to withstand the input
      // below.
      finish = resolve;
    });
  const onClose = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <FormLayer
          title="دفعة"
          isOpen
          onClose={onClose}
          wrapperProps={{ initialValues: { currency: 'USD' }, onSubmit }}
          footer={<Footer onClose={onClose} />}
        >
          <AmountCurrencyField<FormValues> label="المبلغ" amountName="amount" currencyName="currency" />
          <PhoneNumberArrayField<FormValues> multiple optional />
        </FormLayer>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const user = userEvent.setup();
  const amount = await screen.findByLabelText<HTMLInputElement>('المبلغ');
  await user.type(amount, '100');
  await user.click(screen.getByTestId('form-save'));
  // Three tries while the save is running: typing, adding a phone number and closing. The amount
  // must stay "100", not become "1000", no phone field may appear, and the close button may
  // neither close nor ask.
  await user.type(amount, '0');
  await user.click(screen.getByText('إضافة رقم هاتف آخر'));
  await user.click(screen.getByTestId('layer-close-button'));
  expect([amount.value, screen.queryByLabelText('رقم الهاتف')]).toEqual(['100', null]);
  expect(questions$.peek()).toEqual([]);
  expect(onClose).not.toHaveBeenCalled();
  finish();
  // The amount was entered by the user, which would be a reason to ask before closing. Once it is
  // saved, the form closes by itself.
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
});

// The names are paths into a list. The check has to follow `rows[0].amount` to the 10 and
// `rows[0].currency` to the empty text to notice that the currency is missing.
it('misses the currency of an amount also in a row of a list', async () => {
  const onSubmit = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <EnhancedForm onSubmit={onSubmit} initialValues={{ rows: [{ amount: 10, currency: '' }] }}>
          <AmountCurrencyField<{ rows: { amount: number; currency: string }[] }>
            label="السعر"
            amountName="rows[0].amount"
            currencyName="rows[0].currency"
          />
          <Footer onClose={vi.fn()} />
        </EnhancedForm>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  await userEvent.click(screen.getByTestId('form-save'));
  await screen.findByText('اختر العملة');
  expect(onSubmit).not.toHaveBeenCalled();
});

/**
 * The same field can be filled in by the button, through `fillIn`, or typed into by the user,
 * which is the difference that the next test is about.
 */
function ChairOfDoctor() {
  const form = useForm();
  return (
    <>
      <TextField<FormValues> name="chair" label="الكرسي" />
      <Button onPress={() => fillIn(form, { chair: 'كرسي 1' })}>
        <ButtonText>د. رنا</ButtonText>
      </Button>
    </>
  );
}

it('asks before input is lost, but not before values that were filled in automatically are', async () => {
  const onClose = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <FormLayer title="موعد" isOpen onClose={onClose} wrapperProps={{ onSubmit: () => {} }}>
          <ChairOfDoctor />
        </FormLayer>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const user = userEvent.setup();
  await user.click(await screen.findByText('د. رنا'));
  await user.click(screen.getByTestId('layer-close-button'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // Typing turns the filled in "كرسي 1" into "كرسي 10". It no longer equals what `fillIn`
  // recorded, so `isEntered` counts it as the user's and closing asks. The count of `onClose`
  // stays at the one from before.
  await user.type(screen.getByLabelText('الكرسي'), '0');
  await user.click(screen.getByTestId('layer-close-button'));
  await waitFor(() => expect(questions$.peek()).toHaveLength(1));
  expect(onClose).toHaveBeenCalledOnce();
  // The unanswered question would otherwise still be there for the tests that follow.
  questions$.set([]);
});

it('stores an emptied text as empty, and computes a typed sum without replacing it', async () => {
  const saved = vi.fn(async (_values: object) => undefined);
  // React Final Form by default turns an emptied text into undefined, which would drop `notes`
  // from the values. Here the former note has to be overwritten, so an empty text must arrive.
  const { user, save, redraw } = open(saved, { name: 'هبة', notes: 'دفعة أولى', amount: 5, currency: 'USD' });
  await user.clear(screen.getByLabelText('ملاحظة'));
  const amount = screen.getByLabelText('المبلغ') as HTMLInputElement;
  await user.clear(amount);
  // Mixes Arabic and Latin digits: 1500 + 250 is saved as 1750, while the field keeps showing the
  // sum as typed, even after the form is rendered anew.
  await user.type(amount, '١٥٠٠+250');
  redraw();
  expect(amount.value).toBe('١٥٠٠+250');
  await user.click(save);
  await waitFor(() => expect(saved).toHaveBeenCalled());
  expect(saved.mock.calls[0]?.[0]).toMatchObject({ notes: '', amount: 1750 });
});

// The first sum is well formed but comes to -50, the second lacks its last number, and the third
// is above the allowed maximum. Each has its own message.
it.each([
  ['100-150', 'يجب إدخال مبلغ أكبر من صفر'],
  ['5+', 'الصيغة غير صحيحة.'],
  ['99999999999999999', 'المبلغ أكبر من المسموح'],
])('refuses the amount %s', async (typed, message) => {
  const saved = vi.fn();
  const { user, save } = open(saved, { name: 'هبة', currency: 'USD' });
  await user.type(screen.getByLabelText('المبلغ'), typed);
  await user.click(save);
  await screen.findByText(message);
  expect(saved).not.toHaveBeenCalled();
});

it('leaves money in its wallet when only the note is changed', async () => {
  const saved = vi.fn(async (_values: object) => undefined);
  // The wallet `euro` is in EUR though the payment is in USD, and `safe` would match. Opening and
  // saving the form must not swap them, or editing a note would move money.
  const { user, save } = open(saved, { name: 'دفعة', amount: 100, currency: 'USD', wallet: 'euro' });
  await user.type(screen.getByLabelText('ملاحظة'), 'x');
  await user.click(save);
  await waitFor(() => expect(saved).toHaveBeenCalled());
  expect(saved.mock.calls[0]?.[0]).toMatchObject({ wallet: 'euro' });
});

// The errors stand at the index of their number, with undefined for a valid one, and a list
// without errors gives undefined as a whole. One number is enough, so empty rows beside it are
// ignored. One row may hold two numbers parted by a slash, and "تحويلة 12" passes because it is in
// `known`.
it.each([
  [[''], false, ['هذا الحقل إجباريّ']],
  [['  '], true, undefined],
  [['0944123456', ''], false, undefined],
  [['', '0944123456'], false, undefined],
  [['0944123456', '12'], false, [undefined, 'رقم الهاتف غير صحيح']],
  [['0944123456 / 0933765432'], false, undefined],
  [['تحويلة 12'], false, undefined],
])('validates the phone numbers %j (optional: %s)', (phones, optional, errors) => {
  expect(validatePhoneList(phones, { optional, country: 'SY', known: ['تحويلة 12'] })).toEqual(errors);
});

/**
 * Only `minutes` has a lower bound; `correction` has none and so may be negative.
 */
const Visit = ({ onSubmit, initialValues }: Omit<ScreenProps, 'onClose'>) => (
  <SafeAreaProvider initialMetrics={windowMetrics}>
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <EnhancedForm onSubmit={onSubmit} initialValues={initialValues}>
        <NumberInputField<FormValues> name="minutes" label="المدّة" min={5} />
        <NumberInputField<FormValues> name="correction" label="التصحيح" />
        <PlainDateTimeField<FormValues> name="starts_at" label="الموعد" />
        <Footer />
      </EnhancedForm>
    </LocaleProvider>
  </SafeAreaProvider>
);

it('accepts numbers as they are typed, and limits them to their bounds on blur', async () => {
  const saved = vi.fn((_: object) => undefined);
  const user = userEvent.setup();
  render(<Visit onSubmit={saved} initialValues={{}} />);
  // 3 is below the minimum of 5 but stays while it is being typed, since it could be the start of
  // 30. Leaving the field raises it to 5. The next field gets "-٫٥" with the Arabic decimal
  // separator, which is saved as -0.5.
  await user.type(screen.getByLabelText('المدّة'), '٣');
  await user.type(screen.getByLabelText('التصحيح'), '-٫٥');
  await user.click(screen.getByTestId('form-save'));
  expect(saved.mock.calls[0]?.[0]).toMatchObject({ minutes: 5, correction: -0.5 });
});

it('moves an appointment to a typed date without changing its time, and saves no date that does not exist', async () => {
  // On touch screens, the field opens its calendar instead.
  isMouseDrivenUi$.set(true);
  onTestFinished(() => isMouseDrivenUi$.set(false));
  const saved = vi.fn((_: object) => undefined);
  const user = userEvent.setup();
  render(<Visit onSubmit={saved} initialValues={{ starts_at: Temporal.PlainDateTime.from('2026-12-22T15:30') }} />);
  const startsAt = screen.getByLabelText('الموعد') as HTMLInputElement;
  // Clears the field first, so that the text is a whole new date and not an addition to the old
  // one, and then tries to save.
  const type = async (text: string) => {
    await user.clear(startsAt);
    await user.type(startsAt, text);
    await user.click(screen.getByTestId('form-save'));
  };
  // 2023 is not a leap year, so this day doesn't exist. The text has to stay for correction, and
  // the former appointment must not be saved in its place.
  await type('29/2/2023');
  await screen.findByText('لا يوجد تاريخ أو وقت كهذا');
  expect(startsAt.value).toBe('29/2/2023');
  expect(saved).not.toHaveBeenCalled();
  await type('٣١/١٢/٢٠٢٦');
  // Compared as JSON because a Temporal value keeps its content in internal slots, not in
  // properties that an equality check could compare. The day moves from the 22nd to the 31st, and
  // 15:30 stays.
  expect(JSON.stringify(saved.mock.calls[0]?.[0])).toBe('{"starts_at":"2026-12-31T15:30:00"}');
  await user.clear(startsAt);
  // Opens the calendar by keyboard from the field that was just cleared. Choosing a day there must
  // still find the time 15:30, although the text is gone.
  await user.keyboard('{Alt>}{ArrowDown}{/Alt}');
  await user.click(await screen.findByTestId('day-2026-12-24'));
  await user.click(screen.getByRole('button', { name: 'تمّ' }));
  await user.click(screen.getByTestId('form-save'));
  expect(JSON.stringify(saved.mock.lastCall?.[0])).toBe('{"starts_at":"2026-12-24T15:30:00"}');
});

it('keeps what was entered when the fields are arranged anew, as when a phone is turned', async () => {
  const saved = vi.fn(async (_values: object) => undefined);
  // Another `key` makes React discard the `View` and create both fields anew, while the form
  // around them stays. What was typed has to survive in the form, not in the fields.
  const screenOf = (layout: string) => (
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <EnhancedForm onSubmit={saved} initialValues={{ name: 'هبة', notes: null }}>
        <View key={layout}>
          <TextField<FormValues> name="name" label="الاسم" />
          <TextField<FormValues> name="notes" label="ملاحظة" />
        </View>
        <Footer />
      </EnhancedForm>
    </LocaleProvider>
  );
  const { rerender } = render(screenOf('upright'));
  const user = userEvent.setup();
  await user.type(screen.getByLabelText('الاسم'), ' السيّد');
  await user.type(screen.getByLabelText('ملاحظة'), 'حسّاسية');
  rerender(screenOf('across'));
  expect(screen.getByLabelText<HTMLInputElement>('الاسم').value).toBe('هبة السيّد');
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(saved).toHaveBeenCalledOnce());
  // The list has one entry with both texts, so the new fields neither went back to the initial
  // values nor caused a second save.
  expect(saved.mock.calls.map(([values]) => values)).toEqual([{ name: 'هبة السيّد', notes: 'حسّاسية' }]);
});

it('leads Tab from the last field of a dialog to its button, and only then to other ways', async () => {
  const user = userEvent.setup();
  render(
    <LocaleProvider locale="ar-SY">
      <FormStep
        submitLabel="تفعيل"
        submitTestID="activate"
        otherWays={
          <Button>
            <ButtonText>إرسال رمز جديد</ButtonText>
          </Button>
        }
        onSubmit={vi.fn()}
      >
        <TextField<{ code: string }> name="code" label="الرمز" />
      </FormStep>
    </LocaleProvider>,
  );
  await user.click(screen.getByLabelText('الرمز'));
  const stops: (string | null | undefined)[] = [];
  // Notes the text of whatever has the focus after each Tab. The button that saves must come
  // first, then the one that cancels, and the other way last.
  for (let stop = 0; stop < 3; stop++) {
    await user.tab();
    stops.push(document.activeElement?.textContent);
  }
  expect(stops).toEqual(['تفعيل', 'إلغاء', 'إرسال رمز جديد']);
});
