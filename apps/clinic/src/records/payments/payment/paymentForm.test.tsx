/*
 * Drives the payment form as a user would, by typing, choosing and saving, and then reads the
 * transactions from a test database. New payments go through TreatmentPaymentLayer; corrections go
 * through the Correction component, which `edit` opens on a row it has just inserted. Saving is
 * asynchronous, so the tests wait for the layer to close, a message to appear or a row to change
 * before they go on. Fields are found by test ids that begin with 'payment-'.
 */
import { cleanup, screen, waitFor, within } from '@testing-library/react';
import { useRef, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { PAYMENT_CURRENCY_LOCKED_ERROR } from '#/records/money/paymentGroups';
import { openTestClinic } from '#test/openTestClinic';
import type { PaymentRow } from './paymentRecord';
import { MISSING_RATE_ERROR } from './submitPatientTransaction';
import { TreatmentPaymentLayer } from './TreatmentPaymentLayer';
import { useTransactionPaidByPatientRecordFormContent } from './useTransactionPaidByPatientRecordFormContent';

const NOON = '2026-05-04T12:00:00.000Z';
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
type User = Awaited<ReturnType<typeof clinic.show>>;

// The clinic has two enabled currencies, which the tests rely on when they move between them with
// a single arrow key. The membership links the user sami to the clinic, and its id is what a
// payment stores as its creator.
beforeEach(async () => {
  clinic = await openTestClinic();
  const of = { organization_id: 'clinic' };
  await clinic.insert('organization_preferences', {
    ...of,
    id: 'prefs',
    enabled_currencies: JSON.stringify(['USD', 'EUR']),
  });
  await clinic.insert('patient_profiles', { ...of, id: 'rana', first_name: 'رنا', last_name: 'حداد' });
  await clinic.insert('user_organization_associations', { ...of, id: 'membership', user_id: 'sami' });
  await clinic.insert('treatments', { id: 'crown', patient_profile_id: 'rana', currency: 'USD', amount: 200 });
});
// Restores the clock that the last test sets, even if that test fails. Returning the promise makes
// the runner wait until the clinic is closed.
afterEach(() => {
  vi.useRealTimers();
  return clinic.close();
});

/**
 * The cast allows a user context that has no more than the user's id.
 */
const show = (form: React.ReactNode) =>
  clinic.show(<UserProvider value={{ userId: 'sami' } as UserContextValue}>{form}</UserProvider>);
const transactions = () => clinic.db.selectFrom('transactions').selectAll().orderBy('created_at').execute();
const field = (name: string) => screen.getByTestId(`payment-${name}`);
/**
 * Clears first, because typing would otherwise append to the value. An empty text just empties the
 * field.
 */
const type = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  if (text) await user.type(field(name), text);
};
/**
 * One euro is 1.2 dollars. The date lies before the payment days used here, so the rate is already
 * known on them.
 */
const insertRate = () =>
  clinic.insert('currency_rates', {
    id: 'rate',
    one_of_currency: 'EUR',
    equals_x_of_currency: 'USD',
    buy_rate: 1.2,
    timestamp: '2026-01-01T00:00:00.000Z',
  });
const save = (user: User) => user.click(screen.getByTestId('form-save'));

it('takes a payment for a treatment in its currency', async () => {
  const onClose = vi.fn();
  const user = await show(
    <TreatmentPaymentLayer
      patientId="rana"
      treatmentId="crown"
      service="تاج"
      currency="USD"
      isOpen
      onClose={onClose}
    />,
  );
  await screen.findByRole('dialog', { name: /رنا حداد.+تاج/ });
  // Nothing has been paid yet, so the whole price of 200 is left.
  expect((await screen.findByText(/^باقٍ/)).textContent).toContain('200');
  // The field takes sums: 100-150 is -50 and gets refused, while 40+10 further down is stored as
  // 50.
  await type(user, 'amount', '100-150');
  await save(user);
  await screen.findByText('يجب إدخال مبلغ أكبر من صفر');
  await type(user, 'amount', '40+10');
  // Empties the day of payment. With no due day either, the save is refused.
  await user.click(screen.getByLabelText('تفريغ الحقل'));
  await save(user);
  await screen.findByText('يجب اختيار يوم الدفع أو يوم الاستحقاق');
  // Read with the day first, as 4 May. The pattern further down also accepts the 3rd, because
  // local time can fall on the previous day in UTC.
  await type(user, 'paid-at', '4/5/2026');
  await save(user);
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const [row, ...others] = await transactions();
  expect(others).toEqual([]);
  expect(row).toMatchObject({
    amount: 50,
    currency: 'USD',
    treatment_id: 'crown',
    patient_profile_id: 'rana',
    created_by_member_id: 'membership',
    paid_at: expect.stringMatching(/^2026-05-0[34]T/),
  });
  expect(clinic.track).toHaveBeenCalledWith('transaction:patient_payment', expect.objectContaining({ amount: 50 }));
});

// 166.67 euros at 1.2 would be 200.004 dollars, slightly more than the price. The stored amount
// has to be 200 to nine decimals, so the rounding of the typed amount must neither remain as an
// excess nor raise the question about paying too much.
it('pays a treatment off completely in another currency', async () => {
  await insertRate();
  const onClose = vi.fn();
  const layer = { patientId: 'rana', treatmentId: 'crown', isOpen: true, onClose };
  const user = await show(<TreatmentPaymentLayer {...layer} currency="EUR" />);
  await screen.findByText(/أُنشئَت هذه المعالجة بعملة مختلفة/);
  // 200 USD at 1.2 are 166.666… EUR.
  await type(user, 'amount', '166.67');
  await save(user);
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const [row] = await transactions();
  expect(row).toMatchObject({ currency: 'USD', preferred_display_currency: 'EUR' });
  expect(row?.amount).toBeCloseTo(200, 9);
});

/**
 * Holds the record in state, as the hook expects from its caller: the form is open as long as
 * there is a record, and setting it to null closes it.
 */
function Correction({ record }: { record: PaymentRow }) {
  const [recordToEdit, setRecordToEdit] = useState<PaymentRow | null>(record);
  const { formContent, wrapperProps } = useTransactionPaidByPatientRecordFormContent({
    recordToEdit,
    setRecordToEdit,
    patientId: 'rana',
    organizationId: 'clinic',
    close: () => {},
    initialFocusRef: useRef(null),
  });
  return (
    <FormLayer title="تعديل دفعة" isOpen={recordToEdit !== null} wrapperProps={wrapperProps} footer={<Footer />}>
      {formContent}
    </FormLayer>
  );
}

/**
 * Inserts the payment and opens it for correction. The row needs the id 'payment', by which it is
 * found again. asked_amount is split off because it belongs to the record shown and isn't
 * inserted; `entered` is the amount handed over in another currency.
 */
const edit = async (
  { asked_amount, ...row }: { asked_amount?: number; [column: string]: unknown },
  entered?: { currency: string; amount: number },
) => {
  const stored = { kind: 'paid_by_patient_to_organization', patient_profile_id: 'rana', currency: 'USD', ...row };
  await clinic.insert('transactions', stored);
  if (entered)
    await clinic.insert('transaction_other_currency_amounts', { id: 'e', transaction_id: 'payment', ...entered });
  // Read back from the database, so the form gets the stored columns along with the two values
  // added here.
  const record = (await transactions()).find(({ id }) => id === 'payment');
  const shown = { ...record, asked_amount, other_currency_amounts: entered ? [entered] : [] };
  return show(<Correction record={shown as PaymentRow} />);
};

it('keeps the payment that is corrected when its save is refused', async () => {
  // Shares the payment group with the edited row, which is what locks the currency.
  await clinic.insert('transactions', {
    id: 'sibling',
    kind: 'paid_by_patient_to_organization',
    payment_group_id: 'together',
    currency: 'USD',
    amount: 20,
  });
  await insertRate();
  const user = await edit({
    id: 'payment',
    amount: 100,
    treatment_id: 'crown',
    payment_group_id: 'together',
    paid_at: NOON,
  });
  // Opens the list and moves from the current choice: down from dollars to euros, up again to
  // dollars.
  const choose = async (key: string) => {
    await user.click(field('amount-currency'));
    await user.keyboard(`{${key}}{Enter}`);
  };
  await type(user, 'amount', '50');
  await choose('ArrowDown');
  await save(user);
  await screen.findByText(PAYMENT_CURRENCY_LOCKED_ERROR);
  // The refused save must leave the form open with the typed amount, so the user can go back to
  // dollars and save again.
  expect(field('amount')).toHaveProperty('value', '50');
  await choose('ArrowUp');
  await save(user);
  await waitFor(async () => expect((await transactions()).map(({ amount }) => amount).sort()).toEqual([20, 50]));
});

/**
 * Waits for the question, then presses the button within its dialog, not one of the same name
 * elsewhere. It returns once the dialog is gone, so a later question can't be mistaken for this
 * one.
 */
const answer = async (user: User, said: RegExp, button: string) => {
  await screen.findByText(said);
  await user.click(within(screen.getByTestId('question-dialog')).getByText(button));
  await waitFor(() => expect(screen.queryByTestId('question-dialog')).toBeNull());
};

// 350 for a crown of 200 is 150 too much. Cancelling writes nothing and keeps the form, so the
// second save asks again; confirming stores the full 350.
it('asks before more is taken for a treatment than is left of it', async () => {
  const onClose = vi.fn();
  const user = await show(<TreatmentPaymentLayer patientId="rana" treatmentId="crown" isOpen onClose={onClose} />);
  await type(user, 'amount', '350');
  await save(user);
  await answer(user, /بمقدار 150 /, 'إلغاء');
  expect(await transactions()).toEqual([]);
  await save(user);
  await answer(user, /بمقدار 150 /, 'حفظ');
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await transactions()).toMatchObject([{ amount: 350 }]);
});

// The stored 250 is already more than the price of 200. Raising it to 2,500 asks about 2,300, so
// the old 250 isn't counted on top. With the amount back at 250 just the note differs, and the
// save goes through without a question.
it('asks the same about a corrected amount, but not when only the note changes', async () => {
  const user = await edit({ id: 'payment', amount: 250, treatment_id: 'crown', paid_at: NOON });
  await type(user, 'notes', 'نقدًا');
  await type(user, 'amount', '2500');
  await save(user);
  await answer(user, /بمقدار 2,300 /, 'إلغاء');
  await type(user, 'amount', '250');
  await save(user);
  await waitFor(async () => expect(await transactions()).toMatchObject([{ notes: 'نقدًا', amount: 250 }]));
});

// The number stays 100 while dollars become euros. Nothing is converted, so the question names the
// amount before and after.
it('asks before a deposit of credit changes its currency, but not its amount', async () => {
  const user = await edit({ id: 'payment', amount: 100, kind: 'paid_by_patient_as_credit', paid_at: NOON });
  await user.click(field('amount-currency'));
  await user.keyboard('{ArrowDown}{Enter}');
  await save(user);
  await answer(user, /كان المبلغ 100 .*وسيصبح 100 /, 'حفظ');
  await waitFor(async () => expect(await transactions()).toMatchObject([{ amount: 100, currency: 'EUR' }]));
});

it('shows a payment as it was received, and changes only what is changed', async () => {
  const payment = {
    id: 'payment',
    amount: 110,
    treatment_id: 'crown',
    preferred_display_currency: 'EUR',
    paid_at: NOON,
  };
  // The row counts as 110 dollars, but the field shows the 100 euros that were handed over.
  const user = await edit(payment, { currency: 'EUR', amount: 100 });
  expect(field('amount')).toHaveProperty('value', '100');
  await type(user, 'notes', 'نقدًا');
  await save(user);
  // No rate has been inserted yet, so even a changed note is refused for this payment in euros.
  await screen.findByText(MISSING_RATE_ERROR);
  await insertRate();
  // What a colleague corrects meanwhile stays.
  await clinic.db.updateTable('transactions').set({ amount: 121 }).execute();
  await type(user, 'notes', 'نقدًا باليورو');
  await save(user);
  await waitFor(async () => expect(await transactions()).toMatchObject([{ notes: 'نقدًا باليورو', amount: 121 }]));
});

it('leaves a promised payment promised until its day is chosen', async () => {
  const promise = { id: 'payment', amount: 80, treatment_id: 'crown', due_at: NOON };
  const user = await edit(promise);
  // A due day alone must not fill in the day of payment, or saving a note would mark the promise
  // as paid.
  expect(field('paid-at')).toHaveProperty('value', '');
  await type(user, 'notes', 'وعد بالدفع');
  await type(user, 'due-at', '4/6/2026');
  await save(user);
  await waitFor(async () => expect(await transactions()).toMatchObject([{ notes: 'وعد بالدفع', paid_at: null }]));
  expect((await transactions())[0]?.due_at).toMatch(/^2026-06-0[34]T/);

  // Removes the first form and its row, so that the test ids are unique and the same id can be
  // inserted again.
  cleanup();
  await clinic.db.deleteFrom('transactions').execute();
  const later = await edit(promise);
  await type(later, 'paid-at', '5/5/2026');
  await save(later);
  await waitFor(async () => expect((await transactions())[0]?.paid_at).toMatch(/^2026-05-0[45]T/));
});

// In euros, 64 stand for 80 dollars, so the 50 still asked for are shown as 64 × 50 / 80 = 40.
// Taking these 40 has to store 50 dollars. The inserted rate of 1.2 would give 48, so the
// payment's own ratio decides.
it.each([
  ['dollars', {}, undefined, '50', { amount: 50 }],
  ['euros', { preferred_display_currency: 'EUR' }, { currency: 'EUR', amount: 64 }, '40', { amount: 50 }],
])(
  'takes what is still asked for of a promise in %s, and keeps its whole amount until then',
  async (_in, currency, entered, shown, paid) => {
    await insertRate();
    // Pays 150 of the 200, which leaves the 50 that the promise still asks for.
    await clinic.insert('transactions', {
      id: 'sooner',
      kind: 'paid_by_patient_to_organization',
      treatment_id: 'crown',
      currency: 'USD',
      amount: 150,
      paid_at: NOON,
    });
    const promise = { id: 'payment', amount: 80, asked_amount: 50, treatment_id: 'crown', due_at: NOON, ...currency };
    const user = await edit(promise, entered);
    expect(field('amount')).toHaveProperty('value', shown);
    // Saving just a note must keep the promised 80, though the field shows the smaller amount
    // still asked for.
    await type(user, 'notes', 'وعد بالدفع');
    await save(user);
    const stored = async () => (await transactions()).find(({ id }) => id === 'payment');
    await waitFor(async () => expect(await stored()).toMatchObject({ notes: 'وعد بالدفع', amount: 80 }));

    cleanup();
    await clinic.db.deleteFrom('transactions').where('id', '=', 'payment').execute();
    // `edit` inserts this row under a fixed id, so the old one has to go before the form is opened
    // again.
    await clinic.db.deleteFrom('transaction_other_currency_amounts').execute();
    const later = await edit(promise, entered);
    // Choosing the day of payment is what reduces the stored amount from 80 to the 50 that was
    // taken.
    await type(later, 'paid-at', '5/5/2026');
    await save(later);
    await waitFor(async () => expect(await stored()).toMatchObject({ paid_at: expect.any(String), ...paid }));
  },
);

// On 22 December 2026, the first of June of that year is past, so '1/6' has to mean June 2027. The
// day of payment is emptied first, which leaves the payment as a promise.
it('takes a promised day that is typed without its year for the next such day', async () => {
  vi.setSystemTime('2026-12-22T09:00:00.000Z');
  const onClose = vi.fn();
  const layer = { patientId: 'rana', treatmentId: 'crown', isOpen: true, onClose };
  const user = await show(<TreatmentPaymentLayer {...layer} currency="USD" />);
  await type(user, 'amount', '50');
  await user.click(screen.getByLabelText('تفريغ الحقل'));
  await type(user, 'due-at', '1/6');
  await save(user);
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await transactions()).toMatchObject([{ paid_at: null, due_at: expect.stringMatching(/^2027-06-01T/) }]);
});
