/*
 * Runs the member balance query against a real test database and compares its sums with amounts
 * worked out by hand. Small helpers insert treatments, patient payments, expenses and payouts;
 * `balance` then asks for the account of "rana" and returns four sums per currency. The cases tell
 * one story each and are asked month by month, on both bases and with unpaid amounts included.
 * Further tests check that the months add up to the whole account, where a period begins and ends,
 * and what each kind of filter leaves out.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, beforeEach, describe, expect, it } from 'vitest';
import { createBuildMemberLeftQuery } from '#/records/money/memberShare/createBuildMemberLeftQuery';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';
import { openTestDatabase } from '#test/openTestDatabase';
import type { MemberBalanceScope, MemberTransactionsFilters, MemberTreatmentsFilters } from '../memberPage';
import { createBuildMemberBalanceQuery } from './createBuildMemberBalanceQuery';

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());
// The tests share one database and reuse ids such as "crown", so the tables must be empty before
// each of them.
beforeEach(async () => {
  for (const table of ['treatments', 'transactions', 'transaction_other_currency_amounts'] as const) {
    await db.deleteFrom(table).execute();
  }
});

/**
 * Months count from zero, as the Date constructor expects them.
 */
const [OCTOBER, NOVEMBER, DECEMBER] = [9, 10, 11];
/**
 * Noon in local time keeps a row well inside its day, so these cases do not depend on how the
 * edges of a day are treated.
 */
const at = (month: number, day: number) => new Date(2025, month, day, 12).toISOString();
/**
 * Day 0 of the following month is the last day of this one: `whole(10)` runs from November 1 to
 * November 30. For December, month 12 rolls over into the next year and gives December 31.
 */
const whole = (month: number) => ({ from: new Date(2025, month, 1), to: new Date(2025, month + 1, 0) });

/** Rana earns half of what is paid, less half of the expenses. */
const treat = (id: string, given: Partial<StoredRow<'treatments'>> = {}) =>
  insert('treatments', {
    id,
    patient_profile_id: 'samer',
    treatment_type_id: 'crowns',
    amount: 1000,
    currency: 'USD',
    created_at: at(OCTOBER, 5),
    assigned_organization_member_id: 'rana',
    assigned_organization_member_profit_share: 0.5,
    assigned_organization_member_expense_share: 0.5,
    ...given,
  });

/**
 * Never reset, so that generated ids stay unique across the whole run.
 */
let count = 0;
const record =
  (kind: string) =>
  async (
    treatment_id: string | null,
    amount: number,
    paid_at: string | null,
    given: Partial<StoredRow<'transactions'>> = {},
  ) =>
    insert('transactions', {
      id: `row${count++}`,
      kind,
      treatment_id,
      amount,
      currency: 'USD',
      paid_at,
      ...given,
    });
const pay = record('paid_by_patient_to_organization');
const spend = record('paid_by_organization_as_expense');
/**
 * `given` is spread last, so a test can name another payee and check that the payout is not
 * counted for "rana".
 */
const payOut = (...[treatment, amount, paidAt, given]: Parameters<typeof pay>) =>
  record('paid_by_organization_to_organization_member')(treatment, amount, paidAt, {
    payee_organization_association_id: 'rana',
    ...given,
  });

type Asked = { scope?: MemberBalanceScope; basis?: PaidBasis; includeUnrealized?: boolean };
type Sums = [share: number, paid: number, periodShare: number, periodPaid: number];
const balance = async ({ scope, basis, includeUnrealized = false }: Asked = {}) => {
  const rows = await createBuildMemberBalanceQuery('rana', includeUnrealized, scope, basis)(db).execute();
  // Without a scope, the result is also held against the separate query for what is left to pay.
  // Both must list the same currencies in the same order, and share minus paid must equal what is
  // left.
  if (!scope) {
    const left = await createBuildMemberLeftQuery('rana', includeUnrealized)(db).execute();
    const owed = rows.map(({ currency, total_share, paid }) => ({ currency, left: total_share - paid }));
    expect(left).toEqual(owed);
  }
  return Object.fromEntries(
    rows.map((row): [string, Sums] => [row.currency, [row.total_share, row.paid, row.period_share, row.period_paid]]),
  );
};
const payouts = (filters: Partial<MemberTransactionsFilters>): MemberBalanceScope => ({
  tab: 'transactions',
  filters: { patientIds: null, treatmentTypeIds: null, dates: { from: null, to: null }, ...filters },
});
const treatments = (filters: Partial<MemberTreatmentsFilters>): MemberBalanceScope => ({
  tab: 'treatments',
  filters: {
    patientIds: null,
    treatmentTypeIds: null,
    statuses: null,
    paymentStatuses: null,
    dates: { from: null, to: null },
    currency: null,
    ...filters,
  },
});

/** What the account says at the end of each month, and of that month. */
type Months = Record<'october' | 'november' | 'december', Sums>;
type Case = { record: () => Promise<unknown>; paidAt: Months; work: Months; unrealized?: Months };

/**
 * Expected sums are share and paid up to the end of the month, then share and paid within it. A
 * case without `unrealized` expects the same as by "work", because unpaid amounts change nothing
 * there.
 */
const CASES: Record<string, Case> = {
  'pays on the first for the month before': {
    // By work, October's paid sum is min(250, 100 + max(0 − 300, 0)) = 100, although the first
    // payout came on November 1. November reaches min(250, 300 + max(100 − 300, 0)) = 250, of
    // which 150 is new, and nothing remains for December.
    record: async () => {
      await treat('crown');
      await pay('crown', 200, at(OCTOBER, 10));
      await pay('crown', 400, at(NOVEMBER, 10));
      await payOut('crown', 100, at(NOVEMBER, 1));
      await payOut('crown', 150, at(DECEMBER, 1));
    },
    paidAt: { october: [100, 0, 100, 0], november: [300, 100, 200, 100], december: [300, 250, 0, 150] },
    work: { october: [100, 100, 100, 100], november: [300, 250, 200, 150], december: [300, 250, 0, 0] },
    // All of the 500 is earned as the treatment begins, and what is paid of it counts there.
    unrealized: { october: [500, 250, 500, 250], november: [500, 250, 0, 0], december: [500, 250, 0, 0] },
  },
  'pays before the patient does': {
    // The payout of October 20 has no share to pay for yet. By work, October gives min(100, 0 +
    // max(100 − 100, 0)) = 0, and the 100 moves to November, where the share is earned.
    record: async () => {
      await treat('crown', { starts_at: at(NOVEMBER, 3) });
      await payOut('crown', 100, at(OCTOBER, 20));
      await pay('crown', 200, at(NOVEMBER, 10));
    },
    paidAt: { october: [0, 100, 0, 100], november: [100, 100, 100, 0], december: [100, 100, 0, 0] },
    work: { october: [0, 0, 0, 0], november: [100, 100, 100, 100], december: [100, 100, 0, 0] },
    unrealized: { october: [0, 0, 0, 0], november: [500, 100, 500, 100], december: [500, 100, 0, 0] },
  },
  'pays too much: that belongs to no share, but to its own day': {
    // The share is 100 and the payout 130. By work, 100 of it counts in October, where the share
    // was earned; the 30 beyond stays in November, when it was paid.
    record: async () => {
      await treat('crown', { amount: 200 });
      await pay('crown', 200, at(OCTOBER, 10));
      await payOut('crown', 130, at(NOVEMBER, 5));
    },
    paidAt: { october: [100, 0, 100, 0], november: [100, 130, 0, 130], december: [100, 130, 0, 0] },
    work: { october: [100, 100, 100, 100], november: [100, 130, 0, 30], december: [100, 130, 0, 0] },
  },
  'spends on the treatment after the share was paid': {
    // The expense lowers the share by half of 40, from 100 to 80, so November's own share is −20.
    // October keeps the 100 it had at its end, and the payout still counts there in full by work.
    record: async () => {
      await treat('crown', { amount: 200 });
      await pay('crown', 200, at(OCTOBER, 10));
      await payOut('crown', 100, at(NOVEMBER, 1));
      await spend('crown', 40, at(NOVEMBER, 20));
    },
    paidAt: { october: [100, 0, 100, 0], november: [80, 100, -20, 100], december: [80, 100, 0, 0] },
    work: { october: [100, 100, 100, 100], november: [80, 100, -20, 0], december: [80, 100, 0, 0] },
  },
  'pays for treatments that are not the member’s, and for none': {
    // There is no share of the member's to match these payouts with, so they count on the day of
    // payment on both bases: 30 in November and 7 more in December.
    record: async () => {
      await treat('given away', { assigned_organization_member_id: 'sami' });
      await pay('given away', 200, at(OCTOBER, 10));
      await payOut('given away', 30, at(NOVEMBER, 5));
      await payOut(null, 7, at(DECEMBER, 5));
    },
    paidAt: { october: [0, 0, 0, 0], november: [0, 30, 0, 30], december: [0, 37, 0, 7] },
    work: { october: [0, 0, 0, 0], november: [0, 30, 0, 30], december: [0, 37, 0, 7] },
  },
  'is paid in advance for a treatment that begins later': {
    // The patient's payment earns 50 in October, although the treatment begins in December. With
    // unpaid amounts included, the expected share is half of 300 and likewise falls in October.
    record: async () => {
      await treat('crown', { amount: 300, starts_at: at(DECEMBER, 10) });
      await pay('crown', 100, at(OCTOBER, 31));
      await payOut('crown', 50, at(NOVEMBER, 1));
    },
    paidAt: { october: [50, 0, 50, 0], november: [50, 50, 0, 50], december: [50, 50, 0, 0] },
    work: { october: [50, 50, 50, 50], november: [50, 50, 0, 0], december: [50, 50, 0, 0] },
    unrealized: { october: [150, 50, 150, 50], november: [150, 50, 0, 0], december: [150, 50, 0, 0] },
  },
};

const monthsOf = async (asked: Asked) => {
  // A currency without any treatment or payout yields no row. This happens in October of the case
  // whose treatment belongs to another member, and it stands for four zeros.
  const sumsOf = async (month: number) =>
    (await balance({ ...asked, scope: payouts({ dates: whole(month) }) })).USD ?? [0, 0, 0, 0];
  return { october: await sumsOf(OCTOBER), november: await sumsOf(NOVEMBER), december: await sumsOf(DECEMBER) };
};

describe.each(Object.entries(CASES))('the clinic %s', (_, { record, paidAt, work, unrealized = work }) => {
  it.each<[string, Asked, Months]>([
    ['by the day of each payout', { basis: 'paidAt' }, paidAt],
    ['by what it pays for', { basis: 'work' }, work],
  ])('%s', async (_, asked, expected) => {
    await record();
    expect(await monthsOf(asked)).toEqual(expected);
  });

  it('by what it pays for, with what patients still owe', async () => {
    await record();
    expect(await monthsOf({ basis: 'work', includeUnrealized: true })).toEqual(unrealized);
  });
});

it.each([
  ['paidAt', false],
  ['paidAt', true],
  ['work', false],
  ['work', true],
] as const)('adds up over all months to the whole account: by %s, unrealized %s', async (basis, includeUnrealized) => {
  // The sum over three months can equal the whole account only because the rows of these cases are
  // dated from October to December. A case with a later date would need more months.
  for (const { record } of Object.values(CASES)) {
    await record();
    const months = Object.values(await monthsOf({ basis, includeUnrealized }));
    // No basis is passed: without a period, both give the same paid sum.
    const [share, paid] = (await balance({ includeUnrealized })).USD ?? [];
    // If the USD row is missing, NaN makes the comparison fail instead of letting an empty result
    // pass as zero.
    expect(months.reduce((sum, [, , of]) => sum + of, 0)).toBeCloseTo(share ?? Number.NaN);
    expect(months.reduce((sum, [, , , of]) => sum + of, 0)).toBeCloseTo(paid ?? Number.NaN);
    // The cases reuse the id "crown", so one has to be cleared away before the next is recorded.
    await db.deleteFrom('treatments').execute();
    await db.deleteFrom('transactions').execute();
  }
});

it('counts the whole last day, and a period without an end until now', async () => {
  await treat('crown');
  // The three payments lie on the edges: the first instant of November, the last millisecond of
  // November, and the first instant of December. November thus holds (20 + 200) / 2 = 110, and
  // without an end the 600 joins in for 410.
  await pay('crown', 20, new Date(2025, NOVEMBER, 1).toISOString());
  await pay('crown', 200, new Date(new Date(2025, DECEMBER, 1).getTime() - 1).toISOString());
  await pay('crown', 600, new Date(2025, DECEMBER, 1).toISOString());
  const { from, to } = whole(NOVEMBER);
  expect(await balance({ scope: payouts({ dates: { from, to } }) })).toEqual({ USD: [110, 0, 110, 0] });
  expect(await balance({ scope: payouts({ dates: { from, to: null } }) })).toEqual({ USD: [410, 0, 410, 0] });
  expect(await balance({ scope: payouts({ dates: { from: null, to } }) })).toEqual({ USD: [110, 0, 110, 0] });
});

// Shares are half of what was paid: 100 for the crown, 300 for the filling and 50 in EUR for the
// plate. Payouts without a treatment count for the whole account and for a currency, which makes
// 105 + 7 = 112, but not under a filter by patient or service. Payout filters without dates leave
// out the filling, for which nothing was paid out; with a month, its 300 is counted again.
it.each<[string, Asked, Record<string, [share: number, paid: number]>]>([
  ['the whole account', {}, { EUR: [50, 25], USD: [400, 112] }],
  ['with what patients still owe', { includeUnrealized: true }, { EUR: [500, 25], USD: [1500, 112] }],
  ['all treatments', { scope: treatments({ currency: 'USD' }) }, { USD: [400, 105] }],
  ['treatments that are paid too much', { scope: treatments({ paymentStatuses: ['overpaid'] }) }, { USD: [100, 105] }],
  ['payouts in a currency', { scope: payouts({ currency: 'USD' }) }, { USD: [100, 112] }],
  ['payouts for a patient', { scope: payouts({ patientIds: ['samer'] }) }, { EUR: [50, 25], USD: [100, 105] }],
  ['payouts for a service', { scope: payouts({ treatmentTypeIds: ['plates'] }) }, { EUR: [50, 25] }],
  [
    'a month’s payouts for a patient, with what is still to be paid',
    { scope: payouts({ patientIds: ['samer'], dates: whole(OCTOBER) }) },
    { EUR: [50, 25], USD: [400, 105] },
  ],
])('adds up %s', async (_, asked, expected) => {
  await treat('crown');
  await pay('crown', 200, at(OCTOBER, 10));
  await payOut('crown', 105, at(OCTOBER, 11));
  await treat('filling', { amount: 1000 });
  await pay('filling', 600, at(OCTOBER, 10));
  // Nothing is paid for this one yet, so it adds a share only when unpaid amounts are included:
  // three times 500 makes the 1500 in USD.
  await treat('filling of later', { amount: 1000 });
  await treat('plate', { currency: 'EUR', treatment_type_id: 'plates' });
  await pay('plate', 100, at(OCTOBER, 10), { currency: 'EUR' });
  // Paid in dollars for a treatment in EUR: what counts is the converted amount of 25 below, not
  // the 30.
  await payOut('plate', 30, at(OCTOBER, 12), { id: 'in dollars' });
  await insert('transaction_other_currency_amounts', {
    id: 'converted',
    transaction_id: 'in dollars',
    currency: 'EUR',
    amount: 25,
  });
  // There is no amount in the treatment's currency for this payout, so it counts as 0 and adds no
  // SYP row.
  await payOut('plate', 9, at(OCTOBER, 12), { currency: 'SYP' });
  await payOut(null, 7, at(OCTOBER, 12));
  // Neither a payout without a date nor one to another member may show up in the sums; at 1000
  // each, a slip would be plain to see.
  await payOut('crown', 1000, null);
  await payOut('crown', 1000, at(OCTOBER, 12), { payee_organization_association_id: 'sami' });
  const sums = Object.entries(await balance(asked)).map(([currency, [share, paid]]) => [currency, [share, paid]]);
  expect(Object.fromEntries(sums)).toEqual(expected);
});
