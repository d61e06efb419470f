/*
 * Holds the two implementations of a member's share against each other: the functions in
 * `memberShare.ts` and the SQL of `memberCommissions`. Each case of the large table is stored as a
 * treatment with transactions, queried, and computed again in TypeScript from the expected sums.
 * The later tests cover what one side has alone, such as periods, conversion and the choice of
 * payees in SQL, or the breakdown in TypeScript. All tests share one database, which is emptied of
 * treatments and money before each.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { type RawBuilder, sql } from 'kysely';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { memberCommissions } from './memberCommissionSql';
import {
  computeMemberOverpaid,
  computeMemberRemaining,
  computeMemberShare,
  getMemberShareBreakdown,
  memberSharePaidFraction,
} from './memberShare';

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());
beforeEach(async () => {
  // Rows of tables that are not listed here stay for the tests that follow, so their ids must not
  // be inserted twice.
  for (const table of ['treatments', 'transactions', 'transaction_other_currency_amounts'] as const) {
    await db.deleteFrom(table).execute();
  }
});

/**
 * A condition that holds for every row, so that the query covers all stored treatments.
 */
const ALL = sql<boolean>`1`;
/**
 * The query returns one row per treatment, and the tests that use this helper store a single one.
 * Without a treatment the result is undefined, which fails `toMatchObject`.
 */
const commissionOf = async (options: Parameters<typeof memberCommissions>[2], treatments: RawBuilder<boolean> = ALL) =>
  (await memberCommissions(db, treatments, options).execute())[0];

type Money = Partial<StoredRow<'transactions'>> & { /** In the treatment's currency. */ recorded?: number };
/**
 * Never reset between tests, so ids stay unique within the file.
 */
let count = 0;
/**
 * Stores a payment for the treatment `crown`, in USD and already paid, unless the row says
 * otherwise. Because `row` is spread last, an explicit `paid_at: null` makes the payment one that
 * is still due.
 */
const addMoney = async ({ recorded, ...row }: Money) => {
  const id = `row${count++}`;
  await insert('transactions', {
    id,
    treatment_id: 'crown',
    currency: 'USD',
    paid_at: '2026-03-01T09:00:00.000Z',
    ...row,
  });
  // Leaves the payment without an amount in another currency, as if no rate were known.
  if (recorded === undefined) return;
  await insert('transaction_other_currency_amounts', { id, transaction_id: id, currency: 'USD', amount: recorded });
};
const byPatient = (amount: number, more: Money = {}): Money => ({
  kind: 'paid_by_patient_to_organization',
  amount,
  ...more,
});
/**
 * Credit counts as paid by the patient, just like a direct payment: 350 paid and 250 from credit
 * make 600.
 */
const fromCredit = (amount: number): Money => ({ kind: 'patient_credit_applied_to_treatment', amount });
const spent = (amount: number, more: Money = {}): Money => ({
  kind: 'paid_by_organization_as_expense',
  amount,
  ...more,
});
const toRana = (amount: number, more: Money = {}): Money => ({
  kind: 'paid_by_organization_to_organization_member',
  payee_organization_association_id: 'rana',
  amount,
  ...more,
});

/**
 * Null stands for a share that was never set: the whole of the profit, but nothing of the
 * expenses.
 */
type Shares = [profit: number | null, expense: number | null];
type Case = {
  shares: Shares;
  money: Money[];
  /** Expected sums: paid by the patient, spent as expenses, paid to the member. */
  sums: [number, number, number];
  /** The expected share of what was paid, and of the whole price of 1,000. */
  share: [number, number];
  /**
   * What is still owed, or was paid too much, measured against the first of the two shares. Both
   * are 0 if omitted.
   */
  left?: number;
  tooMuch?: number;
};

// With 600 paid, 100 spent and shares of 0.4 and 0.5, the member earns 240 - 50 = 190, and 100 is
// left after a payout of 90. By the whole price it is 400 - 50 = 350. In the case with euros, the
// payment of 7 has no amount in USD and is left out: 12 + 88 = 100 paid, so 50 - 3 = 47 earned,
// and 23 left after 24.
it.each<[string, Case]>([
  ['nothing paid', { shares: [0.4, 0.5], money: [], sums: [0, 0, 0], share: [0, 400] }],
  [
    'paid in part, with lab work',
    {
      shares: [0.4, 0.5],
      money: [byPatient(350), fromCredit(250), spent(100, { lab_work_item_id: 'lab' }), toRana(90)],
      sums: [600, 100, 90],
      share: [190, 350],
      left: 100,
    },
  ],
  ['no share', { shares: [0, 0], money: [byPatient(600), toRana(10)], sums: [600, 0, 10], share: [0, 0], tooMuch: 10 }],
  [
    'all of it, less all expenses',
    {
      shares: [1, 1],
      money: [byPatient(600), spent(70.55)],
      sums: [600, 70.55, 0],
      share: [529.45, 929.45],
      left: 529.45,
    },
  ],
  [
    'shares never set',
    { shares: [null, null], money: [byPatient(600), spent(100)], sums: [600, 100, 0], share: [600, 1000], left: 600 },
  ],
  [
    'expenses beyond the share',
    {
      shares: [0.1, 1],
      money: [byPatient(600), spent(500), toRana(25)],
      sums: [600, 500, 25],
      share: [0, 0],
      tooMuch: 25,
    },
  ],
  [
    'more than the price',
    { shares: [0.5, 0], money: [byPatient(900), byPatient(600)], sums: [1500, 0, 0], share: [500, 500], left: 500 },
  ],
  ['a third', { shares: [1 / 3, 0], money: [byPatient(100)], sums: [100, 0, 0], share: [33.33, 333.33], left: 33.33 }],
  [
    'a payout that was too high',
    {
      shares: [0.5, 0],
      money: [byPatient(100), toRana(40), toRana(40)],
      sums: [100, 0, 80],
      share: [50, 500],
      tooMuch: 30,
    },
  ],
  [
    'other currencies, one without a rate',
    {
      shares: [0.5, 0.5],
      money: [
        byPatient(10, { currency: 'EUR', recorded: 12 }),
        byPatient(7, { currency: 'EUR' }),
        byPatient(88),
        spent(5, { currency: 'EUR', recorded: 6 }),
        toRana(20, { currency: 'EUR', recorded: 24 }),
      ],
      sums: [100, 6, 24],
      share: [47, 497],
      left: 23,
    },
  ],
  [
    'money that is due, and that of colleagues',
    {
      shares: [0.5, 0],
      money: [
        byPatient(100),
        byPatient(50, { paid_at: null }),
        toRana(30, { paid_at: null }),
        toRana(10, { payee_organization_association_id: 'sami' }),
      ],
      sums: [100, 0, 0],
      share: [50, 500],
      left: 50,
    },
  ],
])(
  'gives the same share as function and as SQL: %s',
  async (_, { shares, money, sums, share, left = 0, tooMuch = 0 }) => {
    const [profitShare, expenseShare] = shares;
    await insert('treatments', {
      id: 'crown',
      amount: 1000,
      currency: 'USD',
      assigned_organization_member_profit_share: profitShare,
      assigned_organization_member_expense_share: expenseShare,
    });
    for (const row of money) await addMoney(row);
    const [paidByPatient, expenses, paidToMember] = sums;
    // The stored money is the same in both rounds; the flag changes just the base of the share,
    // from what was paid to the price.
    for (const includeUnrealized of [false, true]) {
      const stored = await commissionOf({ includeUnrealized, payeeMemberId: 'rana' });
      expect(stored).toMatchObject({ paid_by_patient: paidByPatient, expenses, paid_to_member: paidToMember });
      // Takes the expected sums rather than the queried ones, so that an error in the SQL cannot
      // carry over into the function's result.
      const input = { amount: 1000, paidByPatient, expenses, profitShare, expenseShare, includeUnrealized };
      const computed = computeMemberShare(input);
      // The flag picks the expected share: false is index 0, true is index 1. NaN is close to
      // nothing, so a missing expectation fails.
      expect(computed).toBeCloseTo(share[Number(includeUnrealized)] ?? Number.NaN, 2);
      // Stricter than the cent, since both sides round to cents themselves and must land on the
      // same one.
      expect(stored?.member_share).toBeCloseTo(computed, 6);
      if (includeUnrealized) continue;
      expect(computeMemberRemaining(computed, paidToMember)).toBeCloseTo(left, 2);
      expect(computeMemberOverpaid(computed, paidToMember)).toBeCloseTo(tooMuch, 2);
    }
  },
);

// A share of 0 gives 0 instead of dividing by it, and a payout of 200 for a share of 100 is capped
// at 1.
it.each([
  [0, 10, 0],
  [100, 0, 0],
  [100, 25, 0.25],
  [100, 100, 1],
  [100, 200, 1],
])('of a share of %d with %d paid, the paid fraction is %d', (share, paid, fraction) =>
  expect(memberSharePaidFraction(share, paid)).toBe(fraction),
);

// Expenses are explained only if they lower the share: an amount of 0, or a share that was never
// set, gives null.
it.each([
  [100, 0.5, { amount: 100, share: 0.5 }],
  [0, 0.5, null],
  [100, null, null],
])('explains expenses of %d with a share of %s', (expenses, expenseShare, explained) => {
  // Without a price there is no limit, so the base is the full 10 that was paid.
  const input = { paidByPatient: 10, expenses, expenseShare };
  expect(getMemberShareBreakdown(input)).toMatchObject({ base: 10, profitShare: 1, expenses: explained });
});

// The start of the period is included and its end is not, so a payment at the boundary of two
// periods counts in the later one alone. Amounts of 1, 10 and 100 make the sum tell which payments
// were counted.
it('counts only payments between two instants', async () => {
  await insert('treatments', { id: 'crown', currency: 'USD' });
  const [first, second, third] = ['2026-03-01', '2026-03-02', '2026-03-03'].map((day) => `${day}T00:00:00.000Z`);
  await addMoney(byPatient(1, { paid_at: first }));
  await addMoney(byPatient(10, { paid_at: second }));
  await addMoney(byPatient(100, { paid_at: third }));
  expect(await commissionOf({ paidFrom: second, paidBefore: third })).toMatchObject({ paid_by_patient: 10 });
  expect(await commissionOf({ paidBefore: second })).toMatchObject({ paid_by_patient: 1 });
});

// In new pounds, 250,000 old ones are 2,500, which with 500 makes 3,000. The payment in USD has no
// amount in pounds and is left out; in USD, it is the only one that counts.
it('counts old Syrian pounds as a hundredth of new ones, and all money in one currency', async () => {
  await insert('treatments', { id: 'crown', currency: 'SYP_adjusted2026' });
  await addMoney(byPatient(250_000, { currency: 'SYP' }));
  await addMoney(byPatient(500, { currency: 'SYP_adjusted2026' }));
  await addMoney(byPatient(3, { recorded: 3 }));
  expect(await commissionOf({})).toMatchObject({ paid_by_patient: 3000 });
  expect(await commissionOf({ convertTo: 'SYP' })).toMatchObject({ paid_by_patient: 300_000 });
  expect(await commissionOf({ convertTo: 'USD' })).toMatchObject({ paid_by_patient: 3 });
});

// The price is converted by the ratio of the payments: 1,000 × 80 / 1,000 = 80 USD, and half of it
// is 40.
it('shares a price in one currency up to what was paid of it, though the exchange rate has changed since', async () => {
  await insert('treatments', {
    id: 'crown',
    amount: 1000,
    currency: 'SYP_adjusted2026',
    assigned_organization_member_profit_share: 0.5,
  });
  // This agreed amount must not serve as the limit, or the share would be 25 instead of 40.
  await insert('treatment_other_currency_amounts', {
    id: 'agreed',
    treatment_id: 'crown',
    currency: 'USD',
    amount: 50,
  });
  await addMoney(byPatient(1000, { currency: 'SYP_adjusted2026', recorded: 80 }));
  expect(await commissionOf({ convertTo: 'USD' })).toMatchObject({ paid_by_patient: 80, member_share: 40 });
  // Now the price is paid twice. The limit stays at 1,000 × 160 / 2,000 = 80, so the overpayment
  // adds nothing to the share.
  await addMoney(byPatient(1000, { currency: 'SYP_adjusted2026', recorded: 80 }));
  expect(await commissionOf({ convertTo: 'USD' })).toMatchObject({ paid_by_patient: 160, member_share: 40 });
});

it('leaves out payouts to owners, and to members who are not on the device', async () => {
  await insert('treatments', { id: 'crown', currency: 'USD' });
  await insert(
    'user_organization_associations',
    { id: 'rana', roles: '["doctor"]' },
    { id: 'sami', roles: '["owner","doctor"]' },
  );
  // No association is stored for `gone`, so its role is unknown and its payout is left out, like
  // that to the owner `sami`.
  for (const payee of ['rana', 'sami', 'gone'])
    await addMoney(toRana(10, { payee_organization_association_id: payee }));
  expect(await commissionOf({})).toMatchObject({ paid_to_member: 10 });
});

it('computes only the shares of the requested treatments', async () => {
  // Neither treatment has a price or shares, so the member's share is all that was paid: 5.
  await insert('treatments', { id: 'crown', currency: 'USD' }, { id: 'filling', currency: 'USD' });
  await addMoney(byPatient(5, { treatment_id: 'filling' }));
  const commissions = await memberCommissions(db, sql`treatments.id = 'filling'`).execute();
  expect(commissions).toMatchObject([{ treatment_id: 'filling', member_share: 5 }]);
});
