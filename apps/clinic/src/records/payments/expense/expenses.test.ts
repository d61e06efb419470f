/*
 * Runs the two submit functions directly against a test database, without a form. `submit` records
 * a new expense, or corrects one if it gets an id, and `stored` reads the row back together with
 * the amounts entered in other currencies. The cases settle which currency wins, which values a
 * correction leaves alone, and what is refused.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createBuildWalletTotalsByCurrencyQuery } from '#/records/money/walletTotals/walletTotalsQueries';
import { NEGATIVE_AMOUNT_ERROR } from '#/utils/evaluateExpression';
import { openTestDatabase } from '#test/openTestDatabase';
import { storedTransaction } from '#test/storedTransaction';
import { EXPENSE_TREATMENT_GONE_ERROR, type ExpenseValues, submitExpenseTransaction } from './submitExpenseTransaction';
import { submitPatientExpenseTransaction } from './submitPatientExpenseTransaction';

const POUNDS = 'SYP_adjusted2026';
const shared = { organizationId: 'clinic', defaultCurrency: 'USD', createdByMemberId: 'sami' };

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;

beforeEach(async () => {
  clinic = await openTestDatabase();
  await clinic.insert('patient_profiles', { id: 'rana', organization_id: 'clinic' });
  // The treatment's currency differs from the default USD, so a test can tell which of the two was
  // used.
  await clinic.insert('treatments', { id: 'veneer', patient_profile_id: 'rana', currency: POUNDS });
});
afterEach(() => clinic.powersync.close());

const submit = (values: ExpenseValues, existingId?: string) =>
  submitExpenseTransaction(clinic.db, { ...shared, values, existingId });
const stored = (id: string) => storedTransaction(clinic.db, id);

it('records an expense in its treatment’s currency, or in the entered one without a treatment', async () => {
  const rent = await submit({ amount: 300, currency: 'EUR', notes: 'إيجار', paid_at: '2026-05-01T09:00:00.000Z' });
  expect(rent).toMatchObject({ currency: 'EUR', walletKind: 'default' });
  // The entered USD gives way to the treatment's currency, while the rent above has no treatment
  // and keeps its EUR.
  const gold = await submit({ amount: 900, currency: 'USD', treatment_id: 'veneer' });
  const row = await stored(gold.transactionId);
  expect(row).toMatchObject({
    kind: 'paid_by_organization_as_expense',
    currency: POUNDS,
    organization_id: 'clinic',
    created_by_member_id: 'sami',
    patient_profile_id: null,
  });
  // Both times come from a single clock reading on insert.
  expect(row.created_at).toBe(row.updated_at);
});

it('corrects only the given values of an expense', async () => {
  const rent = await submit({ amount: 300, currency: 'EUR', notes: 'إيجار', paid_at: '2026-05-01T09:00:00.000Z' });
  // An empty text is stored as null, while the currency, which is not mentioned, stays EUR.
  await submit({ notes: '', amount: 310 }, rent.transactionId);
  expect(await stored(rent.transactionId)).toMatchObject({ amount: 310, currency: 'EUR', notes: null });
});

/**
 * Paid in USD for a treatment that is priced in another currency. If a correction took the
 * treatment's currency, the tests below would show it.
 */
const LAB_PAYMENT = {
  id: 'lab-payment',
  kind: 'paid_by_organization_as_expense',
  lab_work_item_id: 'crown',
  treatment_id: 'veneer',
  amount: 100,
  currency: 'USD',
  created_by_member_id: 'lina',
};

it('keeps a lab’s money in the currency of its work', async () => {
  await clinic.insert('transactions', LAB_PAYMENT);
  await submit({ notes: 'مع التغليف', treatment_id: 'veneer', amount: 100, currency: 'USD' }, 'lab-payment');
  expect(await stored('lab-payment')).toMatchObject({ amount: 100, currency: 'USD', created_by_member_id: 'lina' });
});

// 13,000 was handed over for 100 USD, which is 130 for each dollar. The first case gives the new
// amount in USD: 150 × 130 = 19,500. The second gives it in the currency handed over: 19,500 / 130
// = 150. Both must end in the same pair of amounts.
it.each([
  { amount: 150 },
  // As a form shows it.
  { amount: 19_500, currency: POUNDS, treatment_id: 'veneer' },
])('corrects both amounts of a lab’s money that was handed over in another currency: %o', async (values) => {
  await clinic.insert('transactions', { ...LAB_PAYMENT, preferred_display_currency: POUNDS });
  await clinic.insert('transaction_other_currency_amounts', {
    id: 'entered',
    transaction_id: 'lab-payment',
    currency: POUNDS,
    amount: 13_000,
  });
  await submit(values, 'lab-payment');
  expect(await stored('lab-payment')).toMatchObject({
    amount: 150,
    currency: 'USD',
    entered: [{ currency: POUNDS, amount: 19_500 }],
  });
});

it('takes money that is corrected to another currency out of that one alone', async () => {
  const rent = {
    id: 'rent',
    organization_id: 'clinic',
    kind: 'paid_by_organization_as_expense',
    paid_at: '2026-05-01',
  };
  // The row counts in USD but was handed over in another currency, so the correction to EUR has
  // two old currencies to leave behind. The totals must show -90 EUR and no entry for either of
  // them.
  await clinic.insert('transactions', { ...rent, amount: 100, currency: 'USD', preferred_display_currency: POUNDS });
  const handedOver = { id: 'entered', transaction_id: 'rent', currency: POUNDS, amount: 13_000 };
  await clinic.insert('transaction_other_currency_amounts', handedOver);
  await submit({ amount: 90, currency: 'EUR' }, 'rent');
  const wallets = await createBuildWalletTotalsByCurrencyQuery('clinic')(clinic.db).execute();
  expect(wallets).toEqual([{ currency: 'EUR', total: -90, missing_count: 0 }]);
});

it('refuses rows that are no expenses, negative amounts, and missing treatments', async () => {
  // A patient's payment lives in the same table. The correction must fail before it writes, so the
  // amount is still 70 afterwards.
  await clinic.insert('transactions', { id: 'payment', kind: 'paid_by_patient_to_organization', amount: 70 });
  await expect(submit({ amount: 1 }, 'payment')).rejects.toThrow('non-expense row (id=payment');
  expect(await stored('payment')).toMatchObject({ amount: 70 });
  await expect(submit({ amount: -1, currency: 'USD' })).rejects.toThrow(NEGATIVE_AMOUNT_ERROR);
  await expect(submit({ amount: 1, treatment_id: 'gone' })).rejects.toThrow(EXPENSE_TREATMENT_GONE_ERROR);
});

// The rows follow the order of the checks: no patient, no treatment, an unknown treatment, and one
// that belongs to another patient. `omar` needs no profile, because his id is only compared with
// that of the treatment's patient.
it.each([
  [null, 'veneer', 'لا يمكن تسجيل نفقة دون تحديد المريض'],
  ['rana', null, 'يجب اختيار معالجة لتسجيل النفقة'],
  ['rana', 'gone', 'المعالجة المحددة غير موجودة'],
  ['omar', 'veneer', 'المعالجة المحددة لا تعود لهذا المريض'],
])('refuses an expense of patient %s on treatment %s', async (patientId, treatment_id, error) => {
  const expense = { ...shared, patientId, values: { amount: 5, treatment_id } };
  await expect(submitPatientExpenseTransaction(clinic.db, expense)).rejects.toThrow(error);
});
