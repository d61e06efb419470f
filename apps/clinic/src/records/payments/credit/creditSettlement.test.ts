/*
 * Tests credit settlement in three steps: dividing credit among treatments, splitting an amount
 * across wallets, and writing the result. The first two are checked on plain values, with fixed
 * rates and balances. The third runs `submitCreditSettlement` on a test database that is opened
 * for each test, and reads back transactions, payment groups and balances. Helpers build deposits
 * and allocations, whose amounts are given both in the treatment's currency and in the currency
 * that funds it.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Insertable } from 'kysely';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { splitCreditAcrossWallets } from './creditByWallet';
import { getPatientBalanceByCurrency } from './patientBalance';
import { type CreditAllocation, settleCreditAcrossTreatments } from './settleCreditAcrossTreatments';
import { submitCreditSettlement } from './submitCreditSettlement';

/**
 * Keys read from>to. The two directions are not exact inverses, so a result shows which one was
 * used. A rate of 0 (AED) must work like a missing one (SYP).
 */
const RATES: Readonly<Record<string, number>> = { 'USD>EUR': 0.9, 'EUR>USD': 1.1, 'AED>USD': 0 };

// Each case gives the credit, the debts, the expected allocations and the credit left. `amount` is
// in the treatment's currency and `taken` in that of `from`: a debt of 45 EUR takes 45 / 0.9 = 50
// USD. With credit in two currencies, debts in the same currency come first: the crown gets 50
// USD, the filling 45 EUR, and only then do the remaining 5 EUR pay 5 * 1.1 = 5.5 USD of the
// crown.
it.each<
  [
    string,
    credit: Record<string, number>,
    owed: [id: string, currency: string, amount: number][],
    applied: [id: string, amount: number, taken: number, from: string][],
    left: Record<string, number>,
  ]
>([
  [
    'one after the other',
    { USD: 100 },
    [
      ['crown', 'USD', 60],
      ['filling', 'USD', 70],
    ],
    [
      ['crown', 60, 60, 'USD'],
      ['filling', 40, 40, 'USD'],
    ],
    {},
  ],
  ['more than is owed', { USD: 100 }, [['crown', 'EUR', 45]], [['crown', 45, 50, 'USD']], { USD: 50 }],
  ['less than is owed', { USD: 10 }, [['crown', 'EUR', 20]], [['crown', 9, 10, 'USD']], {}],
  [
    'each in its own currency first',
    { USD: 50, EUR: 50 },
    [
      ['crown', 'USD', 60],
      ['filling', 'EUR', 45],
    ],
    [
      ['crown', 50, 50, 'USD'],
      ['filling', 45, 45, 'EUR'],
      ['crown', 5.5, 5, 'EUR'],
    ],
    {},
  ],
  ['nothing without a rate', { AED: 100, SYP: 100 }, [['crown', 'USD', 45]], [], { AED: 100, SYP: 100 }],
  ['nothing that shows as 0.00', { USD: 0.004, EUR: -5 }, [['crown', 'USD', 45]], [], {}],
  ['without a remainder that shows as 0.00', { USD: 45.003 }, [['crown', 'USD', 45]], [['crown', 45, 45, 'USD']], {}],
])('settles %s', (_what, balancesByCurrency, owed, applied, left) => {
  const settled = settleCreditAcrossTreatments({
    balancesByCurrency,
    treatments: owed.map(([id, currency, remaining_amount]) => ({ id, currency, remaining_amount })),
    factor: (from, to) => RATES[`${from}>${to}`] ?? null,
  });
  expect(
    settled.allocations.map((part) => [
      part.treatmentId,
      part.amountInTreatmentCurrency,
      part.amountInFundingCurrency,
      part.fundingCurrency,
    ]),
  ).toEqual(applied);
  // Currencies with nothing left must be absent, not 0. That covers spent credit, a negative
  // balance and remainders below a cent, such as 45.003 - 45.
  expect(settled.remainingBalanceByCurrency).toEqual(left);
});

it('takes credit from the wallets with the oldest deposits, and the rest from the default one', () => {
  const wallets = [
    { walletId: 'later', balance: 30, firstDepositAt: '2026-01-05' },
    { walletId: 'overdrawn', balance: -5, firstDepositAt: '2025-01-01' },
    { walletId: 'without a deposit', balance: 10, firstDepositAt: null },
    { walletId: null, balance: 50, firstDepositAt: '2026-01-01' },
  ];
  // The default wallet has the oldest deposit among those with a positive balance, so it gives its
  // 50 first and `later` adds 10. The overdrawn wallet is older still but is passed over.
  expect(splitCreditAcrossWallets(60, wallets)).toEqual([
    { walletId: null, amount: 50 },
    { walletId: 'later', amount: 10 },
  ]);
  // Relies on the first call having lowered the balances in `wallets`: `later` has 20 left and the
  // default wallet 0. The wallet without a deposit date comes last with 10, and the 10 that no
  // wallet covers are charged to the default one.
  expect(splitCreditAcrossWallets(40, wallets)).toEqual([
    { walletId: 'later', amount: 20 },
    { walletId: 'without a deposit', amount: 10 },
    { walletId: null, amount: 10 },
  ]);
});

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
  const { db } = database;
  // The allocations name no organization, yet the written rows are expected to carry this
  // `clinic`.
  await db.insertInto('patient_profiles').values({ id: 'huda', organization_id: 'clinic' }).execute();
  await db.insertInto('treatments').values({ id: 'crown', patient_profile_id: 'huda' }).execute();
  // Belongs to another patient, for the case in which a settlement must be refused.
  await db.insertInto('treatments').values({ id: 'of another', patient_profile_id: 'omar' }).execute();
});
afterEach(() => database.powersync.close());

let nextId = 0;
/**
 * Each deposit is dated a day after the one before, so the order of calls decides which wallet is
 * used first. The id is built first and raises the counter, so the dates start at 2026-01-11 and
 * keep two-digit days, which sort correctly as text.
 */
const deposit = (row: Partial<Insertable<ClinicDatabase['transactions']>>) =>
  database.db
    .insertInto('transactions')
    .values({
      id: `deposit ${nextId++}`,
      patient_profile_id: 'huda',
      kind: 'paid_by_patient_as_credit',
      currency: 'USD',
      paid_at: `2026-01-${10 + nextId}`,
      ...row,
    })
    .execute();

/**
 * Describes a payment of a treatment in EUR. `taken` is what it costs in the currency `from`, and
 * equals `amount` unless given.
 */
const apply = (amount: number, from: string, taken = amount, treatmentId = 'crown'): CreditAllocation => ({
  treatmentId,
  treatmentCurrency: 'EUR',
  amountInTreatmentCurrency: amount,
  fundingCurrency: from,
  amountInFundingCurrency: taken,
});

const settle = (...allocations: CreditAllocation[]) =>
  submitCreditSettlement(database.db, { allocations, patientId: 'huda', createdByMemberId: 'me' });

/**
 * A left join, since a payment from credit in the treatment's own currency has no row for another
 * currency and shows `taken` as null. Sorting by amount makes the order of rows predictable.
 */
const written = () =>
  database.db
    .selectFrom('transactions')
    .leftJoin('transaction_other_currency_amounts as taken', 'taken.transaction_id', 'transactions.id')
    .where('kind', '=', 'patient_credit_applied_to_treatment')
    .select(['transactions.amount', 'preferred_display_currency', 'wallet_id', 'taken.amount as taken'])
    .orderBy('transactions.amount', 'desc')
    .execute();

// Each wallet gives 1 of the 3 USD, a third of the price. Rounding every third to 33.33 would add
// up to 99.99, so one row has to carry the extra cent.
it('loses no cent of a price that credit from several wallets pays', async () => {
  for (const wallet_id of ['box', 'safe', 'bank']) await deposit({ amount: 1, wallet_id });
  const allocation = {
    treatmentId: 'crown',
    treatmentCurrency: 'SYP_adjusted2026',
    amountInTreatmentCurrency: 100,
    fundingCurrency: 'USD',
    amountInFundingCurrency: 3,
  };
  await submitCreditSettlement(database.db, { patientId: 'huda', allocations: [allocation] });
  const paid = database.db.selectFrom('transactions').where('treatment_id', '=', 'crown').select('amount');
  const amounts = (await paid.orderBy('amount').execute()).map(({ amount }) => amount);
  expect(amounts).toEqual([33.33, 33.33, 33.34]);
});

it('writes a row for each wallet that credit is taken from', async () => {
  await deposit({ amount: 6 });
  await deposit({ amount: 14, wallet_id: 'drawer' });
  await deposit({ amount: 1, currency: 'EUR' });
  // The first 10 USD use up the 6 of the default wallet and take 4 from the drawer, which splits
  // the 9 EUR into 5.4 and 3.6. The next 1 USD must come from the drawer, so the second allocation
  // has to see the balances that the first one left.
  const { paymentGroupId } = await settle(apply(9, 'USD', 10), apply(0.9, 'USD', 1), apply(1, 'EUR'));

  expect(await written()).toEqual([
    { amount: 5.4, preferred_display_currency: 'USD', wallet_id: null, taken: 6 },
    { amount: 3.6, preferred_display_currency: 'USD', wallet_id: 'drawer', taken: 4 },
    { amount: 1, preferred_display_currency: null, wallet_id: null, taken: null },
    { amount: 0.9, preferred_display_currency: 'USD', wallet_id: 'drawer', taken: 1 },
  ]);
  // The balance falls by what was taken, not by what the treatment received: 6 + 14 - 10 - 1 = 9
  // USD. The spent euros stay as 0.
  expect(await getPatientBalanceByCurrency(database.db, { patientProfileId: 'huda' })).toEqual({ USD: 9, EUR: 0 });
  const groups = await database.db.selectFrom('payment_groups').selectAll().execute();
  const shared = { organization_id: 'clinic', created_by_member_id: 'me' };
  expect(groups).toMatchObject([{ id: paymentGroupId, kind: 'credit_settlement', notes: null, ...shared }]);
  const rows = await database.db.selectFrom('transactions').where('treatment_id', '=', 'crown').selectAll().execute();
  for (const row of rows) {
    // All rows of a settlement share one group and its time.
    expect(row).toMatchObject({ payment_group_id: paymentGroupId, paid_at: groups[0]?.created_at, ...shared });
  }
});

it('keeps dollars out of a wallet of euros', async () => {
  // The wallet must exist with its currency, as the query compares that with the currency of the
  // credit and falls back to the default wallet when they differ.
  await database.db.insertInto('wallets').values({ id: 'euro box', currency: 'EUR' }).execute();
  await deposit({ amount: 55, wallet_id: 'euro box', preferred_display_currency: 'EUR' });
  await settle({ ...apply(55, 'USD'), treatmentCurrency: 'USD' });
  expect(await written()).toMatchObject([{ amount: 55, wallet_id: null }]);
});

// In the first case each allocation fits into the 100 USD, but together they take 100.01, so the
// sum has to be checked. In the last one the credit suffices and the first allocation is valid,
// yet the second treatment belongs to someone else.
it.each([
  ['more than there is', [apply(90, 'USD', 60), apply(36, 'USD', 40.01)], 'تم استخدام الرصيد على جهاز آخر'],
  ['credit in a currency of which there is none', [apply(1, 'EUR')], 'تم استخدام الرصيد على جهاز آخر'],
  ['credit for another patient', [apply(9, 'USD', 10), apply(9, 'USD', 10, 'of another')], 'تخصّ مريضًا آخر'],
])('does not spend %s', async (_what, allocations, reason) => {
  await deposit({ amount: 100 });
  await expect(settle(...allocations)).rejects.toThrow(reason);
  // A refusal must leave nothing behind, neither payments for the valid allocations nor an empty
  // group.
  expect(await written()).toEqual([]);
  expect(await database.db.selectFrom('payment_groups').selectAll().execute()).toEqual([]);
});

it('ignores rounding errors, and writes nothing for an empty settlement', async () => {
  await deposit({ amount: 100 });
  // An amount that rounds to nothing counts as no allocation, so no group is created.
  expect(await settle(apply(0.0000001, 'USD'))).toEqual({ paymentGroupId: null });
  // Exceeds the credit by far less than a cent. It must pass, and 100 is stored as taken.
  await settle(apply(90, 'USD', 100.0000005));
  expect(await written()).toMatchObject([{ amount: 90, taken: 100 }]);
});
