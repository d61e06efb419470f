/*
 * Checks that correcting an amount, currency or day also rewrites the stored amounts in other
 * currencies, directly in the local database. Before each case, `beforeEach` seeds rates and one
 * record of each kind, with converted amounts that fit 100 USD in May. The case then runs one of
 * the real submit functions, and the test compares the rows that belong to the corrected record
 * with the expected amounts by currency.
 */
import type { TableName } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { submitPaymentEdit } from '../ledger/paymentGroups/submitPaymentEdit';
import { updateWalletTransfer } from '../money/walletTransfers/updateWalletTransfer';
import { submitExpenseTransaction } from '../payments/expense/submitExpenseTransaction';
import { submitPatientTransaction } from '../payments/payment/submitPatientTransaction';
import { submitMemberTransaction } from '../payments/payout/submitMemberTransaction';
import { submitDiscount } from '../treatments/discount/submitDiscount';
import { submitTreatment } from '../treatments/submitTreatment';
import { submitLabWorkItem } from './submitLabWorkItem';

const POUNDS = 'SYP_adjusted2026';
/**
 * Lies between the two rates for pounds, so the earlier one, 100, applies; on the day in `MAY` it
 * is already 130.
 */
const JANUARY = '2026-01-15T12:00:00.000Z';
const MAY = '2026-05-04T12:00:00.000Z';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
/**
 * Tells how much of `to` one dollar equals. Buying and selling rates are the same, so the expected
 * numbers don't depend on which of them a conversion uses. The ID joins currency and time, which
 * keeps the two rates for pounds apart.
 */
const rate = (to: string, buy_rate: number, timestamp: string) => ({
  id: `${to} ${timestamp}`,
  one_of_currency: 'USD',
  equals_x_of_currency: to,
  buy_rate,
  sell_rate: buy_rate,
  timestamp,
});
/**
 * `of` is the name of the column that points to the owner, as it differs between the three tables.
 * The GBP row has no rate behind it: its 75 shows whether the old rows were left alone or
 * replaced.
 */
const converted = (of: string, id: string, pounds: number, euros: number) => [
  { id: `${id} pounds`, [of]: id, currency: POUNDS, amount: pounds },
  { id: `${id} euros`, [of]: id, currency: 'EUR', amount: euros },
  { id: `${id} without a rate`, [of]: id, currency: 'GBP', amount: 75 },
];

beforeEach(async () => {
  clinic = await openTestDatabase();
  const { insert } = clinic;
  const money = { organization_id: 'clinic', amount: 100, currency: 'USD', paid_at: MAY };
  // Both legs of the transfer carry the same group IDs, by which `updateWalletTransfer` is called
  // later.
  const leg = { transfer_group_id: 'transfer', payment_group_id: 'transfer' };
  await insert('currency_rates', rate(POUNDS, 100, '2026-01-01'), rate(POUNDS, 130, '2026-05-01'));
  await insert('currency_rates', rate('EUR', 0.8, '2026-01-01'));
  await insert('patient_profiles', { id: 'rana', organization_id: 'clinic' });
  await insert('treatments', { id: 'crown', patient_profile_id: 'rana', amount: 100, currency: 'USD' });
  await insert('lab_work_items', { id: 'work', treatment_id: 'crown', name: 'تاج', amount: 100, currency: 'USD' });
  const payment = { ...money, treatment_id: 'crown', patient_profile_id: 'rana', payment_group_id: 'group' };
  await insert('transactions', { ...payment, id: 'payment', kind: 'paid_by_patient_to_organization' });
  const payout = 'paid_by_organization_to_organization_member';
  await insert('transactions', { ...money, id: 'payout', treatment_id: 'crown', kind: payout });
  await insert('transactions', { ...money, id: 'expense', kind: 'paid_by_organization_as_expense' });
  await insert('transactions', { ...money, ...leg, id: 'out', kind: 'transferred_out_of_wallet' });
  // Spread after `money`, so the incoming leg holds 80 EUR instead of 100 USD.
  const received = { amount: 80, currency: 'EUR' };
  await insert('transactions', { ...money, ...leg, ...received, id: 'in', kind: 'transferred_into_wallet' });
  // The incoming leg gets no converted rows; the transfer case looks only at those of the outgoing
  // one.
  for (const id of ['payment', 'payout', 'expense', 'out']) {
    // 100 USD at the May rate of 130 gives 13,000 pounds, and at 0.8 gives 80 EUR.
    await insert('transaction_other_currency_amounts', ...converted('transaction_id', id, 13_000, 80));
  }
  await insert('treatment_other_currency_amounts', ...converted('treatment_id', 'crown', 13_000, 80));
  await insert('lab_work_item_other_currency_amounts', ...converted('lab_work_item_id', 'work', 13_000, 80));
});
afterEach(() => clinic.powersync.close());

const shared = { organizationId: 'clinic', defaultCurrency: 'USD' };
/**
 * Passes only the changed fields next to the ID, so the cases also cover a correction that leaves
 * out the rest of the payment.
 */
const correctPayment = (values: object) =>
  submitPatientTransaction(clinic.db, { ...shared, patientId: 'rana', values: { id: 'payment', ...values } });
const side = (amount: number, currency: string) => ({ amount, currency, walletId: null });
const discounted = { id: 'crown', name: 'تاج', amountBefore: 100, amountAfter: 10 };
/**
 * What 10 USD comes to in May: 10 × 130 = 1300 pounds and 10 × 0.8 = 8 EUR. GBP is absent because,
 * without a rate, its old amount can't be converted anew and must not stay behind.
 */
const TENTH = { [POUNDS]: 1300, EUR: 8 };
/**
 * The seeded rows untouched, including the GBP one. Had the note caused a new conversion, the 75
 * would be gone.
 */
const SAME = { [POUNDS]: 13_000, EUR: 80, GBP: 75 };

it.each<[string, () => Promise<unknown>, string, object]>([
  ['the amount of a payment', () => correctPayment({ amount: 10, currency: 'USD' }), 'payment', TENTH],
  ['the day of a payment', () => correctPayment({ paid_at: JANUARY }), 'payment', { [POUNDS]: 10_000, EUR: 80 }],
  [
    'the currency of a payment, but not what was handed over',
    () => correctPayment({ amount: 1313, currency: POUNDS }),
    'payment',
    { [POUNDS]: 1313, EUR: 8.08 },
  ],
  ['the note of a payment, which changes nothing', () => correctPayment({ notes: 'نقدًا' }), 'payment', SAME],
  [
    'the day of a whole payment',
    () => submitPaymentEdit(clinic.db, { paymentGroupId: 'group', paidAt: JANUARY }),
    'payment',
    { [POUNDS]: 10_000, EUR: 80 },
  ],
  [
    'a payout',
    () => submitMemberTransaction(clinic.db, { memberId: 'lina', values: { id: 'payout', amount: 10 } }),
    'payout',
    TENTH,
  ],
  [
    'an expense',
    () => submitExpenseTransaction(clinic.db, { ...shared, existingId: 'expense', values: { amount: 10 } }),
    'expense',
    TENTH,
  ],
  [
    'a transfer, but not what reached the other wallet',
    () =>
      updateWalletTransfer(clinic.db, {
        ...{ organizationId: 'clinic', transferGroupId: 'transfer', note: null, paidAt: MAY },
        ...{ from: side(10, 'USD'), to: side(7, 'EUR') },
      }),
    'out',
    { [POUNDS]: 1300, EUR: 7 },
  ],
  [
    'a price',
    () =>
      submitTreatment(clinic.db, {
        ...{ values: { id: 'crown', amount: 10 }, patientId: 'rana' },
        ...{ initialLabelIds: [], initialToothIds: [] },
      }),
    'crown',
    TENTH,
  ],
  [
    'a price by a discount',
    () => submitDiscount(clinic.db, { treatments: [discounted], currency: 'USD', canEditFinancials: () => true }),
    'crown',
    TENTH,
  ],
  [
    'what a lab asks',
    () =>
      submitLabWorkItem(clinic.db, {
        ...{ treatmentId: 'crown', labWorkItemId: 'work', defaultCurrency: 'USD' },
        values: { amount: 10, currency: 'USD' },
      }),
    'work',
    TENTH,
  ],
])('converts anew without a network after a correction of %s', async (_what, correct, id, expected) => {
  // The corrections are functions, so they run only here, after `beforeEach` has opened the
  // database that they read from `clinic`.
  await correct();
  // Reads all three tables whichever record was corrected, so a case has to name just an ID and
  // not its table.
  const tables = ['transaction', 'treatment', 'lab_work_item'].map((of) => `${of}_other_currency_amounts` as TableName);
  const rows = (await Promise.all(tables.map((table) => clinic.db.selectFrom(table).selectAll().execute()))).flat();
  // Finds the owner by value because the column that holds it has a different name in each table.
  // The seeded row IDs carry a suffix, as in `crown pounds`, so they don't equal the ID of the
  // record itself.
  const amounts = (rows as { currency: string; amount: number }[])
    .filter((row) => Object.values(row).includes(id))
    .map(({ currency, amount }) => [currency, amount]);
  expect(Object.fromEntries(amounts)).toEqual(expected);
});
