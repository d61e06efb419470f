/*
 * Checks the two halves of a treatment's bill apart from each other: how a price and a remaining
 * amount become a state, which needs no database, and how SQL gets the remaining amount from
 * stored payments. The second half runs `remainingAmountSql` over a whole table and then the query
 * for one treatment over the same rows, in a database that is opened once and closed at the end.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildTreatmentPaymentStateQuery, remainingAmountSql } from './treatmentPaymentSql';
import { getTreatmentPaymentState, hasReceivedPayments, isSettled } from './treatmentPaymentState';

const currency = 'USD';

// A remainder of 0.004 on either side of zero is displayed as 0.00, so it is neither left to pay
// nor an excess. Without a price and payments the state is settled, yet nothing was received,
// since 0 - 0 is not positive.
it.each<[amount: number | null, remainingAmount: number | null, object, isSettled: boolean, hasPayments: boolean]>([
  [100, 100, { state: 'unpaid', amount: 100, currency }, false, false],
  [100, 60, { state: 'partially-paid', remaining: 60, currency }, false, true],
  [100, 0, { state: 'fully-paid' }, true, true],
  [100, 0.004, { state: 'fully-paid' }, true, true],
  [100, -0.004, { state: 'fully-paid' }, true, true],
  [100, -30, { state: 'overpaid', excess: 30, currency }, true, true],
  [0, 0, { state: 'fully-paid' }, true, false],
  [0, -50, { state: 'overpaid', excess: 50, currency }, true, true],
  [null, null, { state: 'fully-paid' }, true, false],
])(
  'tells how much is paid of a price of %s with %s left to pay',
  (amount, remainingAmount, expected, settled, hasPayments) => {
    const state = getTreatmentPaymentState({ amount, remainingAmount, currency });
    expect(state).toEqual(expected);
    expect([isSettled(state), hasReceivedPayments({ amount, remainingAmount })]).toEqual([settled, hasPayments]);
  },
);

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.powersync.close());

it('subtracts what the patient has paid, in the treatment’s currency', async () => {
  const { db } = database;
  // For `filling`, only 10, 20 and the converted payment count. The expense is of another kind,
  // one payment has no `paid_at`, and the one never converted has a null amount, which `sum`
  // skips.
  const payments = [
    { amount: 10 },
    { amount: 20, kind: 'patient_credit_applied_to_treatment' },
    { amount: 1000, kind: 'paid_by_organization_as_expense' },
    { amount: 1000, paid_at: null },
    { id: 'converted', amount: 1000, currency: 'SYP' },
    { id: 'never converted', amount: 1000, currency: 'SYP' },
    { amount: 60, treatment_id: 'no longer priced' },
  ];
  await db.insertInto('treatments').values({ id: 'filling', amount: 100, currency }).execute();
  await db.insertInto('treatments').values({ id: 'free', amount: null }).execute();
  await db.insertInto('treatments').values({ id: 'no longer priced', amount: null, currency }).execute();
  for (const [index, payment] of payments.entries()) {
    const common = { id: String(index), treatment_id: 'filling', currency, paid_at: '2026-01-01' };
    // The payment is spread last, so that it can replace any default, even `paid_at` with null.
    const row = { ...common, kind: 'paid_by_patient_to_organization', ...payment };
    await db
      .insertInto('transactions')
      .values(row as never)
      .execute();
  }
  // The later date wins over the greater amount of 90; of the two rows that share that date, 5 is
  // counted.
  for (const [id, amount, updated_at] of [
    ['old', 90, '2026-01-01'],
    ['smaller', 4, '2026-01-02'],
    ['greater', 5, '2026-01-02'],
  ] as const) {
    await db
      .insertInto('transaction_other_currency_amounts')
      .values({ id, transaction_id: 'converted', currency, amount, updated_at })
      .execute();
  }

  const rows = await db
    .selectFrom('treatments')
    .select(['id', remainingAmountSql.as('left')])
    .execute();
  // 100 - (10 + 20 + 5) leaves 65. For `free`, 0 - 0 becomes null through `nullif`, while 0 - 60
  // stays -60.
  expect(rows).toEqual([
    { id: 'filling', left: 65 },
    { id: 'free', left: null },
    { id: 'no longer priced', left: -60 },
  ]);
  // The query for a single treatment gives the same results.
  for (const { id, left } of rows) {
    const bill = await createBuildTreatmentPaymentStateQuery(id)(db).executeTakeFirst();
    expect(bill?.remaining_amount).toBe(left);
  }
});
