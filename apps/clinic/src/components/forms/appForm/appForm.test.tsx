/*
 * Drives small forms built with `useAppForm` the way a user does: fields are found by their label
 * or test id, filled in and submitted, and a mock passed as `onSave` tells whether the values got
 * through validation. Validation and saving finish later than the press that starts them, so the
 * tests wait for a visible message or a call before they go on. Where something must not happen,
 * they first wait for a sign that it would have happened by then.
 */
import { useStore } from '@tanstack/react-form';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { z } from 'zod';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { type PlainDate, Temporal } from '#/utils/plainDates';
import { windowMetrics } from '#test/windowMetrics';
import { firstErrorMessage } from './FieldShell';
import { markFieldInvalid, useAppForm } from './useAppForm';
import { type FormWizardStep, useFormWizard } from './useFormWizard';
import { useStepper } from './useStepper';
import { WizardFooter, WizardStepIndicator } from './wizardParts';

// Without the unmounting, a later test could find two fields with the same label. The real clock
// returns here because the wizard tests set the time.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The error of the pair is filed under `again` alone, although a change of `password` can cure it.
 */
const schema = z
  .object({ password: z.string().min(4, 'قصيرة'), again: z.string() })
  .refine(({ password, again }) => password === again, { path: ['again'], message: 'كلمتا المرور غير متطابقتين' });

/**
 * `onSave` gets the form itself, so that a test can mark a field as invalid from within saving.
 */
function PasswordForm({ onSave }: { onSave: (form: { setFieldMeta: never }) => Promise<void> }) {
  const form = useAppForm({
    defaultValues: { password: '', again: '' },
    validators: { onSubmit: schema },
    onSubmit: ({ formApi }) => onSave(formApi as never),
  });
  return (
    <form.AppForm>
      <form.AppField name="password">{(field) => <field.TextField label="الأولى" />}</form.AppField>
      <form.AppField name="again">{(field) => <field.TextField label="الثانية" />}</form.AppField>
      <form.FormFooter />
    </form.AppForm>
  );
}

function ReasonForm() {
  const form = useAppForm({ defaultValues: { reason: '' } });
  return (
    <form.AppForm>
      <form.AppField name="reason">{(field) => <field.TextAreaField aria-label="السبب" />}</form.AppField>
    </form.AppForm>
  );
}

/**
 * The type admits null for a field without a date, but the check refuses it, so that such a form
 * shows the message instead of saving.
 */
const dated = z.object({ day: z.custom<PlainDate | null>((day) => day instanceof Temporal.PlainDate, 'لا تاريخ') });

function DatedForm({ onSave }: { onSave: (day: string) => void }) {
  const form = useAppForm({
    defaultValues: { day: Temporal.PlainDate.from('2026-12-22') as PlainDate | null },
    validators: { onSubmit: dated },
    onSubmit: ({ value }) => onSave(String(value.day)),
  });
  return (
    <form.AppForm>
      <form.AppField name="day">{(field) => <field.PlainDateField label="اليوم" />}</form.AppField>
      <form.FormFooter />
    </form.AppForm>
  );
}

// April has 30 days, so 31/4/2027 can be typed but is no date. Were the default kept in its place,
// `onSave` would get 2026-12-22.
it('does not save the former date in place of a typed one that does not exist', async () => {
  isMouseDrivenUi$.set(true);
  // The observable is shared by the whole module graph, so it is put back even if the test fails.
  onTestFinished(() => isMouseDrivenUi$.set(false));
  const user = userEvent.setup();
  const onSave = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <DatedForm onSave={onSave} />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const type = async (text: string) => {
    await user.clear(screen.getByLabelText('اليوم'));
    await user.type(screen.getByLabelText('اليوم'), text);
    await user.click(screen.getByTestId('form-submit'));
  };
  await type('31/4/2027');
  await screen.findByText('لا تاريخ');
  // Means something only after the message has appeared: by then validation has run and refused
  // the value.
  expect(onSave).not.toHaveBeenCalled();
  await type('30/4/2027');
  await waitFor(() => expect(onSave).toHaveBeenCalledWith('2027-04-30'));
});

// `getByRole` throws when nothing matches, so the query is the assertion.
it('keeps the `aria-label` of a field without a label', () => {
  render(<ReasonForm />);
  screen.getByRole('textbox', { name: 'السبب' });
});

it('can be saved once the other of two fields that must match is corrected', async () => {
  const user = userEvent.setup();
  const onSave = vi.fn(async () => {});
  render(<PasswordForm onSave={onSave} />);
  // Both values are longer than the four characters required, so that only the comparison can
  // fail.
  await user.type(screen.getByLabelText('الأولى'), 'abcd1234');
  await user.type(screen.getByLabelText('الثانية'), 'abcd1235');
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('كلمتا المرور غير متطابقتين');

  await user.clear(screen.getByLabelText('الأولى'));
  await user.type(screen.getByLabelText('الأولى'), 'abcd1235');
  // After a failed attempt the save button is disabled for as long as the form can't be submitted,
  // so the old error has to go before the next press can work.
  await waitFor(() => expect(screen.queryByText('كلمتا المرور غير متطابقتين')).toBeNull());
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onSave).toHaveBeenCalledOnce());
});

it('saves once for two presses, and takes no changes while it saves', async () => {
  const user = userEvent.setup();
  let finish = () => {};
  const onSave = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        // Saving hangs until the test calls `finish`, which leaves time to press and type in the
        // meantime.
        finish = resolve;
      }),
  );
  render(<PasswordForm onSave={onSave} />);
  await user.type(screen.getByLabelText('الأولى'), 'abcd1235');
  await user.type(screen.getByLabelText('الثانية'), 'abcd1235');
  await user.dblClick(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onSave).toHaveBeenCalledOnce());
  const first = screen.getByLabelText<HTMLInputElement>('الأولى');
  await user.type(first, '6');
  // The 6 typed during saving is dropped, not kept for later: the second one below gives
  // `abcd12356`, with a single 6 at the end.
  expect(first.value).toBe('abcd1235');
  finish();
  await waitFor(() => expect(screen.getByTestId('form-submit').getAttribute('aria-busy')).not.toBe('true'));
  await user.type(first, '6');
  expect(first.value).toBe('abcd12356');
});

it('shows why the server refused a value, until something is changed', async () => {
  const user = userEvent.setup();
  // The refusal is set during submission, after the schema has passed; both values are `abcd`,
  // just long enough and equal.
  const onSave = vi.fn(async (form: { setFieldMeta: never }) => markFieldInvalid(form, 'password', 'مستعملة من قبل'));
  render(<PasswordForm onSave={onSave} />);
  await user.type(screen.getByLabelText('الأولى'), 'abcd');
  await user.type(screen.getByLabelText('الثانية'), 'abcd');
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('مستعملة من قبل');
  await user.type(screen.getByLabelText('الأولى'), 'e');
  // The second field gets the same letter, or the two would differ and the schema would stop the
  // second attempt.
  await user.type(screen.getByLabelText('الثانية'), 'e');
  await waitFor(() => expect(screen.queryByText('مستعملة من قبل')).toBeNull());
  await user.click(screen.getByTestId('form-submit'));
  // The refused attempt counts as the first call.
  await waitFor(() => expect(onSave).toHaveBeenCalledTimes(2));
});

it('takes the first error that has a text', () => {
  // The first three entries come down to an empty text and are passed over; the fourth is trimmed.
  expect(firstErrorMessage([undefined, '  ', { message: '' }, { message: ' خطأ ' }])).toBe('خطأ');
  // An object without a `message` isn't turned into text, so nothing like `[object Object]` can
  // reach the user.
  expect(firstErrorMessage([{}, null])).toBeUndefined();
});

function PhoneForm({ onSave }: { onSave?: (values: { phone: string }) => void }) {
  const form = useAppForm({
    defaultValues: { phone: '+962791234567' },
    onSubmit: ({ value }) => onSave?.(value),
  });
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <form.AppForm>
          <form.AppField name="phone">{(field) => <field.PhoneField label="الهاتف" testID="phone" />}</form.AppField>
          <form.FormFooter />
        </form.AppForm>
      </LocaleProvider>
    </SafeAreaProvider>
  );
}

// The country comes from the stored +962 and outlives the clearing of the input. On leaving the
// field, 0797654321 loses its leading 0 and gets the code in front.
it('keeps a stored number in its country when it is corrected', async () => {
  const user = userEvent.setup();
  render(<PhoneForm />);
  const phone = screen.getByTestId('phone') as HTMLInputElement;
  expect(screen.getByTestId('phone-country-picker').textContent).toContain('+962');
  await user.clear(phone);
  await user.type(phone, '0797654321');
  await user.tab();
  expect(phone.value).toBe('+962797654321');
});

it('saves a number with the code of its country also from a field that keeps the focus, as on phones', async () => {
  const user = userEvent.setup();
  const onSave = vi.fn();
  render(<PhoneForm onSave={onSave} />);
  const phone = screen.getByTestId('phone') as HTMLInputElement;
  await user.clear(phone);
  await user.type(phone, '0797654321');
  // Unlike a click of the mouse, this event doesn't move the focus.
  fireEvent.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onSave).toHaveBeenCalledExactlyOnceWith({ phone: '+962797654321' }));
  // Proves that the field was never left: the saved value is complete while the input still shows
  // the text as typed.
  expect(document.activeElement).toBe(phone);
  expect(phone.value).toBe('0797654321');
});

type Values = { name: string; hasNote: boolean; note: string };
/**
 * With `hasNote` false the middle step is skipped, which leaves two. The `note` value is required
 * all the same, and belongs to the last step.
 */
const steps: readonly FormWizardStep<Values>[] = [
  { id: 'name', title: 'الاسم', fields: ['name'] },
  { id: 'note', title: 'ملاحظة', fields: [], isEnabled: ({ hasNote }) => hasNote },
  { id: 'end', title: 'النهاية', fields: ['note'] },
];

function Wizard({ onSave }: { onSave: () => void }) {
  const form = useAppForm({
    defaultValues: { name: '', hasNote: false, note: '' } as Values,
    validators: {
      onSubmit: z.object({
        name: z.string().min(1, 'اكتب الاسم'),
        hasNote: z.boolean(),
        note: z.string().min(1, 'اكتب ملاحظة'),
      }),
    },
    onSubmit: onSave,
  });
  // Subscribes to the values, so that the wizard is given the current ones when it works out which
  // steps are enabled.
  const values = useStore(form.store, (state) => state.values);
  const wizard = useFormWizard({ form: form as never, stepper: useStepper(steps), steps, values });
  // One field is drawn at a time, and its key changes with the name, so that React mounts a new
  // field for the next step.
  const field = wizard.currentStep?.id === 'name' ? 'name' : 'note';
  return (
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <form.AppForm>
        <WizardStepIndicator steps={wizard.visibleSteps} position={wizard.position} onGoTo={wizard.goTo} />
        <form.AppField key={field} name={field}>
          {(bound) => <bound.TextField label={field} />}
        </form.AppField>
        <WizardFooter {...wizard} onNext={wizard.next} onBack={wizard.back} />
      </form.AppForm>
    </LocaleProvider>
  );
}

it('leaves a step only when its own fields are valid, and skips steps that are not needed', async () => {
  const user = userEvent.setup();
  const onSave = vi.fn();
  render(<Wizard onSave={onSave} />);
  // The empty note is invalid as well at this point, but it belongs to a later step: only the name
  // may hold the user back.
  await user.click(screen.getByTestId('wizard-next'));
  await screen.findByText('اكتب الاسم');

  await user.type(screen.getByLabelText('name'), 'هبة');
  await user.click(screen.getByTestId('wizard-next'));
  // The skipped step isn't counted, so the last of the three is shown as 2 of 2.
  await screen.findByText('الخطوة 2 من 2');
  await user.tab();
  expect(document.activeElement).toBe(screen.getByTestId('form-submit'));

  // Too late for the second tap of a double tap.
  vi.setSystemTime(Date.now() + 1000);
  await user.click(screen.getByTestId('form-submit'));
  // The press got through to validation this time, which now reports the last step's own field.
  await screen.findByText('اكتب ملاحظة');
  await user.type(screen.getByLabelText('note'), 'x');
  await waitFor(() => expect(screen.queryByText('اكتب ملاحظة')).toBeNull());
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onSave).toHaveBeenCalledOnce());
});

it('does not save by a double tap on “next”, whose second tap finds the save button in its place', async () => {
  // The clock stands still: on a busy machine, two presses could take longer than a double tap may.
  vi.setSystemTime(Date.now());
  const user = userEvent.setup();
  render(<Wizard onSave={vi.fn()} />);
  await user.type(screen.getByLabelText('name'), 'هبة');
  await user.click(screen.getByTestId('wizard-next'));
  await screen.findByText('الخطوة 2 من 2');
  await user.click(screen.getByTestId('form-submit'));
  // `onSave` couldn't tell, since the empty note would stop saving anyway. The message would show
  // that an attempt was made, so the search for it has to fail.
  await expect(screen.findByText('اكتب ملاحظة', {}, { timeout: 100 })).rejects.toThrow();
});
