/*
 * Submits and deletes patient transactions against a test database, then checks the stored rows
 * and the credit per currency. Starting rows are often inserted directly, which allows states that
 * a submit would refuse, such as overdrawn credit. The database is opened before and closed after
 * each test, so ids like 'deposit' can recur. Where a refusal is expected, the tests also look at
 * what is stored afterwards, to prove that nothing was half written.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { PAYMENT_CURRENCY_LOCKED_ERROR } from '#/records/money/paymentGroups';
import { createBuildWalletTotalsByCurrencyQuery } from '#/records/money/walletTotals/walletTotalsQueries';
import { NEGATIVE_AMOUNT_ERROR } from '#/utils/evaluateExpression';
import { openTestDatabase } from '#test/openTestDatabase';
import { storedTransaction } from '#test/storedTransaction';
import { getPatientBalanceByCurrency } from '../credit/patientBalance';
import { deletePayment } from './deletePayment';
import { CREDIT_SPENT_DELETE_ERROR, deleteTransaction } from './deleteTransaction';
import {
  CREDIT_SPENT_EDIT_ERROR,
  MISSING_RATE_ERROR,
  type PatientTransactionValues,
  submitPatientTransaction,
} from './submitPatientTransaction';

const POUNDS = 'SYP_adjusted2026';
const NOON = '2026-05-04T12:00:00.000Z';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;

/**
 * The id includes the timestamp, so one pair of currencies can have rates from several days.
 * Buying and selling are equal, which leaves one possible result for a conversion.
 */
const rate = (from: string, to: string, buy_rate: number, timestamp = '2026-05-01T00:00:00.000Z') =>
  clinic.insert('currency_rates', {
    id: `${from}-${to}-${timestamp}`,
    one_of_currency: from,
    equals_x_of_currency: to,
    buy_rate,
    sell_rate: buy_rate,
    timestamp,
  });

beforeEach(async () => {
  clinic = await openTestDatabase();
  await clinic.insert(
    'patient_profiles',
    { id: 'rana', organization_id: 'clinic' },
    { id: 'omar', organization_id: 'clinic' },
  );
  // Dollars and pounds allow payments with and without conversion; the treatment of omar serves to
  // test a mismatch of patients.
  await clinic.insert(
    'treatments',
    { id: 'crown', patient_profile_id: 'rana', currency: 'USD', amount: 200 },
    { id: 'veneer', patient_profile_id: 'rana', currency: POUNDS, amount: 20_000 },
    { id: 'omars', patient_profile_id: 'omar', currency: 'USD', amount: 50 },
  );
});
afterEach(() => clinic.powersync.close());

/**
 * Always submits for rana, with dollars as the default currency. With an id among the values it
 * corrects that row, otherwise it adds one. Leaving out isCreditKnown passes undefined.
 */
const submit = (values: PatientTransactionValues, isCreditKnown?: boolean) =>
  submitPatientTransaction(clinic.db, {
    values,
    patientId: 'rana',
    organizationId: 'clinic',
    defaultCurrency: 'USD',
    createdByMemberId: 'sami',
    isCreditKnown,
  });
const stored = (id: string) => storedTransaction(clinic.db, id);
const count = async () => (await clinic.db.selectFrom('transactions').select('id').execute()).length;
/**
 * Gives an object from currency to credit, such as { USD: 20 }.
 */
const creditOf = (patientProfileId: string) => getPatientBalanceByCurrency(clinic.db, { patientProfileId });

it('stores the amount handed over beside its value in the treatment’s currency', async () => {
  await rate('USD', POUNDS, 130);
  // The payment's own day decides, though it is only recorded now.
  await rate('USD', POUNDS, 150, '2026-05-05T00:00:00.000Z');
  // At 130, the rate of 1 May, 100 dollars are 13,000 pounds. The rate of 5 May would give 15,000,
  // so the stored amount shows which one was used.
  const { transactionId, walletKind } = await submit({
    amount: 100,
    currency: 'USD',
    treatment_id: 'veneer',
    notes: ' دفعة أولى ',
    paid_at: NOON,
  });
  expect(walletKind).toBe('default');
  const row = await stored(transactionId);
  expect(row).toMatchObject({
    kind: 'paid_by_patient_to_organization',
    amount: 13_000,
    currency: POUNDS,
    preferred_display_currency: 'USD',
    entered: [{ currency: 'USD', amount: 100 }],
    organization_id: 'clinic',
    patient_profile_id: 'rana',
    created_by_member_id: 'sami',
    notes: 'دفعة أولى',
    paid_at: NOON,
    wallet_id: null,
  });
  expect(row.created_at).toBe(row.updated_at);

  // The same rate applies to the correction: 120 × 130 = 15,600. The entered dollars are replaced,
  // not added to.
  await submit({ id: transactionId, amount: 120, currency: 'USD', treatment_id: 'veneer', paid_at: NOON });
  expect(await stored(transactionId)).toMatchObject({ amount: 15_600, entered: [{ currency: 'USD', amount: 120 }] });

  // Paid in pounds after all: the dollars beside it count no longer.
  await submit({ id: transactionId, amount: 12_000, currency: POUNDS, treatment_id: 'veneer' });
  expect(await stored(transactionId)).toMatchObject({ amount: 12_000, preferred_display_currency: null });

  // An emptied note is removed; the money stays.
  await submit({ id: transactionId, notes: '' });
  expect(await stored(transactionId)).toMatchObject({ amount: 12_000, notes: null, paid_at: NOON });
});

// No rate is inserted here, yet 50,000 of 'SYP' become 500: the two pounds differ by a fixed
// factor of 100.
it('needs no rate between the two Syrian pounds', async () => {
  const { transactionId } = await submit({ amount: 50_000, currency: 'SYP', treatment_id: 'veneer', paid_at: NOON });
  expect(await stored(transactionId)).toMatchObject({ amount: 500, entered: [{ currency: 'SYP', amount: 50_000 }] });
});

// Each case has a name, the values to submit and the expected error. The first and last omit the
// currency.
it.each<[string, PatientTransactionValues, string | RegExp]>([
  ['less than nothing', { amount: -50, treatment_id: 'crown' }, NEGATIVE_AMOUNT_ERROR],
  ['a currency without a rate', { amount: 100, currency: 'GBP', treatment_id: 'crown' }, MISSING_RATE_ERROR],
  ['a rate of 0', { amount: 100, currency: 'EUR', treatment_id: 'crown' }, MISSING_RATE_ERROR],
  ['the treatment of somebody else', { amount: 50, treatment_id: 'omars' }, /مريض/],
])('refuses %s, and writes nothing', async (_case, values, error) => {
  // Gives EUR a rate that exists but can't convert, unlike GBP, which has none. Both have to end
  // in the same error.
  await rate('EUR', 'USD', 0);
  await expect(submit({ paid_at: NOON, ...values })).rejects.toThrow(error);
  expect(await count()).toBe(0);
});

it('leaves a doctor’s payout alone', async () => {
  await clinic.insert('transactions', {
    id: 'payout',
    kind: 'paid_by_organization_to_organization_member',
    amount: 70,
  });
  // The id belongs to a row of another kind, so the edit must fail before it touches the amount.
  await expect(submit({ id: 'payout', amount: 5 })).rejects.toThrow('another kind');
  expect(await stored('payout')).toMatchObject({ amount: 70 });
});

/**
 * Inserts a deposit by default. The given row is spread last, so it can replace the kind, currency
 * or day.
 */
const credit = (id: string, row: object) =>
  clinic.insert('transactions', {
    id,
    kind: 'paid_by_patient_as_credit',
    patient_profile_id: 'rana',
    currency: 'USD',
    paid_at: NOON,
    ...row,
  });
/**
 * Spread into `credit`, this turns the deposit into a use of credit on the crown, which lowers the
 * balance.
 */
const applied = { kind: 'patient_credit_applied_to_treatment', treatment_id: 'crown' };

it('neither lowers nor deletes a deposit of credit that was used', async () => {
  await credit('deposit', { amount: 100 });
  await credit('applied', { ...applied, amount: 100 });
  await expect(submit({ id: 'deposit', amount: 0, currency: 'USD' })).rejects.toThrow(CREDIT_SPENT_EDIT_ERROR);
  // A deposit of 99.99 against 100 used would leave -0.01, far beyond a rounding error.
  await expect(submit({ id: 'deposit', amount: 99.99, currency: 'USD' })).rejects.toThrow(CREDIT_SPENT_EDIT_ERROR);
  const remove = (transactionId: string, isCreditKnown = true) =>
    deleteTransaction(clinic.db, { transactionId, isCreditKnown });
  await expect(remove('deposit')).rejects.toThrow(CREDIT_SPENT_DELETE_ERROR);
  // 100 deposited less 100 used: the refused edits and deletion left both rows as they were.
  expect(await creditOf('rana')).toEqual({ USD: 0 });

  // A shortfall of a millionth counts as rounding and is accepted.
  await submit({ id: 'deposit', amount: 100 - 0.000001, currency: 'USD' });
  // The order matters: once the use of the credit is gone, the deposit no longer covers anything
  // and can go too.
  await remove('applied');
  await remove('deposit');
  expect(await count()).toBe(0);
});

// The use of 10 is outside the payment group. Deleting the group would take the deposit of 100
// away and leave -10, so the group's share of 50 must survive as well.
it('deletes a payment together with its credit, or nothing once that credit was used', async () => {
  await clinic.insert('payment_groups', { id: 'payment' });
  await credit('deposit', { amount: 100, payment_group_id: 'payment' });
  await credit('share', { kind: 'paid_by_patient_to_organization', amount: 50, payment_group_id: 'payment' });
  await credit('applied', { ...applied, amount: 10 });
  const remove = () => deletePayment(clinic.db, { paymentGroupId: 'payment', isCreditKnown: true });
  await expect(remove()).rejects.toThrow(CREDIT_SPENT_DELETE_ERROR);
  // Deposit, share and use are all still there, so the refusal undid the whole deletion.
  expect(await count()).toBe(3);
  await deleteTransaction(clinic.db, { transactionId: 'applied', isCreditKnown: true });
  await remove();
  expect(await count()).toBe(0);
});

it('applies no more credit than there is', async () => {
  await credit('deposit', { amount: 50 });
  await credit('applied', { ...applied, amount: 50 });
  // Raising the use to 80 against a deposit of 50 would leave -30.
  const raise = { id: 'applied', amount: 80, currency: 'USD' };
  await expect(submit(raise)).rejects.toThrow(CREDIT_SPENT_EDIT_ERROR);
  expect(await stored('applied')).toMatchObject({ amount: 50 });
  // On the device of a doctor who reads no deposits, all credit seems overdrawn.
  await clinic.db.deleteFrom('transactions').where('id', '=', 'deposit').execute();
  // With the deposit gone, the balance falls from -50 to -80. That passes because isCreditKnown is
  // false, not because the credit suffices.
  await submit(raise, false);
  expect(await stored('applied')).toMatchObject({ amount: 80 });
});

// The start is 100 - 200 = -100. A changed note leaves it there, and lowering one use to 40 brings
// it to -40. Both are allowed although the credit stays negative, since neither makes it worse.
it('allows corrections of credit that two devices overdrew', async () => {
  await credit('deposit', { amount: 100 });
  await credit('one', { ...applied, amount: 100 });
  await credit('other', { ...applied, amount: 100 });
  await submit({ id: 'deposit', notes: 'من الجهازين' });
  await submit({ id: 'other', amount: 40, currency: 'USD' });
  expect(await creditOf('rana')).toEqual({ USD: -40 });
});

// The deposit counts as 30 dollars though 3,900 pounds were handed over. A change of the note must
// not turn the credit into pounds: 30 - 10 leaves 20 dollars.
it('keeps a deposit in the currency of the credit when its note is changed', async () => {
  await credit('deposit', { amount: 30, preferred_display_currency: POUNDS });
  await clinic.insert('transaction_other_currency_amounts', {
    id: 'entered',
    transaction_id: 'deposit',
    currency: POUNDS,
    amount: 3_900,
  });
  await credit('applied', { ...applied, amount: 10 });
  await submit({ id: 'deposit', notes: 'من الحشوة' });
  expect(await creditOf('rana')).toEqual({ USD: 20 });
  expect(await stored('deposit')).toMatchObject({ notes: 'من الحشوة', entered: [{ currency: POUNDS, amount: 3_900 }] });
});

it('counts a corrected deposit in the currency that was paid after all', async () => {
  // The organization is set here because the wallet totals below are queried by it.
  await credit('deposit', { organization_id: 'clinic', amount: 30, preferred_display_currency: POUNDS });
  const handedOver = { id: 'entered', transaction_id: 'deposit', currency: POUNDS, amount: 3_900 };
  await clinic.insert('transaction_other_currency_amounts', handedOver);
  await submit({ id: 'deposit', amount: 25, currency: 'EUR' });
  const totals = createBuildWalletTotalsByCurrencyQuery('clinic', undefined, { includeCredits: true });
  // A single total in euros proves that neither the 30 dollars nor the 3,900 pounds entered
  // earlier are still counted.
  expect(await totals(clinic.db).execute()).toEqual([{ currency: 'EUR', total: 25, missing_count: 0 }]);
  expect(await creditOf('rana')).toEqual({ EUR: 25 });
});

// Two deposits share a payment group but not a currency. Editing the note has to work regardless,
// while a new currency for one of them is refused even at an unchanged amount.
it('corrects the note of a deposit that was made together with one in another currency', async () => {
  await credit('dollars', { amount: 60, payment_group_id: 'conversion' });
  await credit('euros', { amount: 36, currency: 'EUR', payment_group_id: 'conversion' });
  await submit({ id: 'euros', notes: 'من التاج المحذوف' });
  expect(await creditOf('rana')).toEqual({ USD: 60, EUR: 36 });
  await expect(submit({ id: 'euros', amount: 36, currency: 'GBP' })).rejects.toThrow(PAYMENT_CURRENCY_LOCKED_ERROR);
});

it('puts money into the chosen wallet, and keeps it there when something else is corrected', async () => {
  await clinic.insert('wallets', { id: 'safe', organization_id: 'clinic', currency: 'USD' });
  const { transactionId: id, walletKind } = await submit({ amount: 40, treatment_id: 'crown', wallet_key: 'safe' });
  expect(walletKind).toBe('custom');
  // Neither this edit nor the next names a wallet, and the row has to keep the one it has.
  await submit({ id, notes: 'نقدًا' });
  await submit({ id, amount: 45, currency: 'USD' });
  expect(await stored(id)).toMatchObject({ amount: 45, wallet_id: 'safe' });
  // The safe holds dollars alone.
  await submit({
    id,
    amount: 50_000,
    currency: POUNDS,
    rate: { buy_rate: 0.01, sell_rate: 0.01, timestamp: new Date() },
  });
  expect(await stored(id)).toMatchObject({ amount: 500, preferred_display_currency: POUNDS, wallet_id: null });
});
