/*
 * Checks a doctor's share, the filters, the search and the overpaid totals by running the query
 * builders against one test database that all tests share. A test stores treatments and payments
 * through the small helpers, then compares what the list, the balance or the summary returns. Most
 * defaults point to the patient `layan`, the doctor `samer` and the treatment `crown`, so a test
 * spells out just what matters to it. The tables that hold these rows are emptied before each
 * test, which lets the tests reuse the same ids.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { getMemberShareBreakdown } from '#/records/money/memberShare/memberShare';
import { submitDiscount } from '#/records/treatments/discount/submitDiscount';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildMemberBalanceQuery } from '../balance/createBuildMemberBalanceQuery';
import type { MemberPaymentStatus, MemberTreatmentsFilters } from '../memberPage';
import { createBuildMemberOverpaidSummaryQuery } from './createBuildMemberOverpaidSummaryQuery';
import { createBuildMemberTreatmentsQuery, type MemberTreatmentRow } from './createBuildMemberTreatmentsQuery';
import { memberTreatmentsExportConfig } from './memberTreatmentsExport';
import { treatmentsCountText } from './treatmentsCountText';

/**
 * Opened once for the whole file by a top-level await, so the tests depend on the cleanup in
 * `beforeEach` and not on a new database.
 */
const database = await openTestDatabase();
const { db, insert, powersync } = database;
beforeAll(() => configureFts(database));
afterAll(() => powersync.close());
beforeEach(async () => {
  for (const table of [
    'patient_profiles',
    'treatments',
    'transactions',
    'transaction_other_currency_amounts',
  ] as const) {
    // Rows of earlier tests would show up in the lists and sums. Tables that are not named here
    // keep their rows until the file is done.
    await db.deleteFrom(table).execute();
  }
  // The patient to whom `addTreatment` assigns a treatment by default. Must come after the
  // deletes, which empty this table too.
  await insert('patient_profiles', { id: 'layan', organization_id: 'clinic', first_name: 'ليان', last_name: 'درويش' });
});

/**
 * Null leaves a filter out. Tests spread their own filters over this, so each one names just the
 * filter it is about.
 */
const NO_FILTERS: MemberTreatmentsFilters = {
  patientIds: null,
  treatmentTypeIds: null,
  statuses: null,
  paymentStatuses: null,
  dates: { from: null, to: null },
  currency: null,
};

type Options = { includeUnrealized?: boolean; searchText?: string };
/**
 * Builds the list query for `samer` and runs it at once. Without options it counts realized shares
 * alone: what the patient has paid so far, not the whole price.
 */
const list = (
  filters: Partial<MemberTreatmentsFilters> = {},
  { includeUnrealized = false, searchText = '' }: Options = {},
) =>
  createBuildMemberTreatmentsQuery(
    { memberId: 'samer', includeUnrealized, filters: { ...NO_FILTERS, ...filters } },
    { searchText, organizationId: 'clinic', country: 'SY', toothNumbering: 'iso_3950' },
  )(db).execute();
/**
 * Keeps the order of the list, so a test that compares the ids also checks the sorting.
 */
const idsOf = async (...asked: Parameters<typeof list>) => (await list(...asked)).map(({ id }) => id);

/**
 * There is no default `starts_at`, so a treatment counts as planned and is dated by `created_at`
 * unless the test gives a start. The given row is spread last and wins over every default.
 */
const addTreatment = (row: Partial<StoredRow<'treatments'>>) =>
  insert('treatments', {
    patient_profile_id: 'layan',
    assigned_organization_member_id: 'samer',
    currency: 'USD',
    created_at: '2026-03-01T09:00:00.000Z',
    ...row,
  });

type Money = Partial<StoredRow<'transactions'>> & { /** What it was converted into. */ as?: [number, string] };
/**
 * Runs on across tests and is never reset, so payment ids stay unique within the file.
 */
let count = 0;
/**
 * Stores a payment and, if `as` is given, a second row with its worth in another currency. `as` is
 * taken out first because it is no column of `transactions`.
 */
const addMoney = async ({ as, ...row }: Money) => {
  const id = `money${count++}`;
  await insert('transactions', {
    id,
    organization_id: 'clinic',
    treatment_id: 'crown',
    currency: 'USD',
    paid_at: '2026-03-02T09:00:00.000Z',
    ...row,
  });
  // A payment without `as` counts only in its own currency, which the case with the 50 dollars on
  // a treatment in euros relies on.
  if (!as) return;
  const [amount, currency] = as;
  await insert('transaction_other_currency_amounts', { id, transaction_id: id, currency, amount });
};
const paid = (amount: number, more: Money = {}): Money => ({
  kind: 'paid_by_patient_to_organization',
  amount,
  ...more,
});
/**
 * The clinic's expense on a treatment. The doctor bears a part of it according to the expense
 * share.
 */
const spent = (amount: number, more: Money = {}): Money => ({
  kind: 'paid_by_organization_as_expense',
  amount,
  ...more,
});
/**
 * A payout to the doctor. It lowers what remains, but never the share itself.
 */
const toSamer = (amount: number, more: Money = {}): Money => ({
  kind: 'paid_by_organization_to_organization_member',
  payee_organization_association_id: 'samer',
  amount,
  ...more,
});

// Each case is one treatment with its payments and is expected to give: profit share × base −
// expense share × paid expenses, not below 0 and rounded to cents. The base is what the patient
// has paid, or the whole price when unrealized shares count.
describe("a doctor's share", () => {
  // `remaining` is share minus paid, and is negative when the doctor got too much: 160 − 200 =
  // −40.
  type Amounts = [share: number, paid: number, remaining: number];
  // `shares` defaults to 0.4 of the profit and none of the expenses, `currency` to dollars.
  type Case = {
    /** Of profit and of expenses. */
    shares?: [number | null, number | null];
    currency?: 'USD' | 'EUR';
    price: number;
    discountedTo?: number;
    money: Money[];
    /** Of what the patient has paid. */
    realized: Amounts;
    /** Of the whole price. */
    whole: Amounts;
  };

  // With lab costs: 0.4 × 600 − 0.5 × (80 + 12.5) = 193.75, where the 40 that are merely due do
  // not count. In euros: 0.5 × (100 + 100) − 20.01 = 79.99, or 129.99 of the whole 300. Where
  // expenses exceed the profit, 0.1 × 100 − 50 would be −40, so the share is 0 and the 5 already
  // paid remain as −5. Shares that were never set give the doctor all of the profit and no
  // expenses.
  const cases: Record<string, Case> = {
    'nothing paid': { price: 280, money: [], realized: [0, 0, 0], whole: [112, 0, 112] },
    'paid in part': { price: 600, money: [paid(350)], realized: [140, 0, 140], whole: [240, 0, 240] },
    'paid in part, and a part of the share': {
      price: 600,
      money: [paid(200), paid(150.5), toSamer(100)],
      realized: [140.2, 100, 40.2],
      whole: [240, 100, 140],
    },
    'lab costs and other expenses': {
      shares: [0.4, 0.5],
      price: 600,
      money: [
        paid(600),
        spent(80, { lab_work_item_id: 'bridge' }),
        spent(12.5),
        // Not paid yet.
        spent(40, { lab_work_item_id: 'bridge', paid_at: null, due_at: '2026-04-01T09:00:00.000Z' }),
        toSamer(193.75),
      ],
      realized: [193.75, 193.75, 0],
      whole: [193.75, 193.75, 0],
    },
    'a discount after the payout': {
      price: 500,
      discountedTo: 400,
      money: [paid(400), toSamer(200)],
      realized: [160, 200, -40],
      whole: [160, 200, -40],
    },
    'paid in another currency': {
      shares: [0.5, 1],
      currency: 'EUR',
      price: 300,
      money: [
        paid(100, { currency: 'EUR' }),
        paid(110, { as: [100, 'EUR'] }),
        spent(22, { as: [20.01, 'EUR'] }),
        toSamer(33, { as: [30, 'EUR'] }),
        // Its worth in euros was never recorded.
        toSamer(50),
      ],
      realized: [79.99, 30, 49.99],
      whole: [129.99, 30, 99.99],
    },
    'a share of nothing': { shares: [0, 0], price: 100, money: [paid(100)], realized: [0, 0, 0], whole: [0, 0, 0] },
    'all of it': {
      shares: [1, 1],
      price: 100,
      money: [paid(60), spent(9.99)],
      realized: [50.01, 0, 50.01],
      whole: [90.01, 0, 90.01],
    },
    'shares that were never set': {
      shares: [null, null],
      price: 100,
      money: [paid(60), spent(10)],
      realized: [60, 0, 60],
      whole: [100, 0, 100],
    },
    'more expenses than profit': {
      shares: [0.1, 1],
      price: 100,
      money: [paid(100), spent(50), toSamer(5)],
      realized: [0, 5, -5],
      whole: [0, 5, -5],
    },
    'a third, settled to the cent': {
      shares: [1 / 3, 0],
      price: 100,
      money: [paid(100), toSamer(11.11), toSamer(22.22)],
      realized: [33.33, 33.33, 0],
      whole: [33.33, 33.33, 0],
    },
  };

  // Calculates the share again in TypeScript from the raw sums of a listed row, to hold it against
  // the share that SQL gave.
  const sharesIn = (row: MemberTreatmentRow, includeUnrealized: boolean) =>
    getMemberShareBreakdown({
      amount: row.amount,
      paidByPatient: row.paid_by_patient,
      expenses: row.paid_expenses,
      profitShare: row.assigned_organization_member_profit_share,
      expenseShare: row.assigned_organization_member_expense_share,
      includeUnrealized,
    });

  // A change to the share formula has to reach SQL and TypeScript alike, or one of the
  // expectations below fails.
  it.each(Object.entries(cases))('is the same in balance, list, explanation and file: %s', async (_, given) => {
    const { shares = [0.4, 0], currency = 'USD', price, discountedTo, money, realized, whole } = given;
    const [profitShare, expenseShare] = shares;
    await addTreatment({
      id: 'crown',
      amount: price,
      currency,
      assigned_organization_member_profit_share: profitShare,
      assigned_organization_member_expense_share: expenseShare,
    });
    // One after the other, and before the discount, so that the discount meets a treatment that
    // already has its payments.
    for (const row of money) await addMoney(row);
    // Goes through the same function as a real discount instead of writing the new amount
    // directly. The share must then follow the lowered price: 0.4 × 400 = 160.
    if (discountedTo !== undefined) {
      const treatments = [{ id: 'crown', name: 'تاج', amountBefore: price, amountAfter: discountedTo }];
      await submitDiscount(db, { treatments, currency, canEditFinancials: () => true });
    }

    const { member_share, paid_to_member, remaining } = memberTreatmentsExportConfig('ar').columns;
    // Both bases are read from the same stored rows. Nothing is written in between.
    for (const includeUnrealized of [false, true]) {
      const expected = includeUnrealized ? whole : realized;
      const [row] = await list({}, { includeUnrealized });
      if (!row) throw new Error('The treatment is not listed');
      // The share and the remainder have to be exact, so the query must round them itself. What
      // was paid is a plain sum of payments and may be off by a tiny fraction.
      expect([row.member_share, row.paid_to_member, row.remaining]).toEqual([
        expected[0],
        expect.closeTo(expected[1], 6),
        expected[2],
      ]);
      expect(sharesIn(row, includeUnrealized).memberShare).toBe(expected[0]);
      // The file has to be exact in all three amounts, since its accessor also rounds what was
      // paid.
      expect([member_share, paid_to_member, remaining].map((column) => column?.accessor(row))).toEqual(expected);
      // The array has one element, so a second currency in the balance would fail too, such as
      // dollars from the payout without a worth in euros.
      expect(await createBuildMemberBalanceQuery('samer', includeUnrealized)(db).execute()).toMatchObject([
        { currency, total_share: expect.closeTo(expected[0], 6), paid: expect.closeTo(expected[1], 6) },
      ]);
    }
  });

  // Each share is rounded before it is added: 33.33 + 33.33 = 66.66. Rounding the sum instead
  // would give 66.67 and disagree with the rows of the list.
  it('adds up for each currency by itself, as the list has it', async () => {
    const third = { amount: 100, assigned_organization_member_profit_share: 1 / 3 };
    await addTreatment({ id: 'crown', ...third });
    await addTreatment({ id: 'filling', ...third });
    await addTreatment({ id: 'implant', ...third, currency: 'EUR' });
    expect((await list({}, { includeUnrealized: true })).map((row) => row.member_share)).toEqual([33.33, 33.33, 33.33]);
    expect(await createBuildMemberBalanceQuery('samer', true)(db).execute()).toMatchObject([
      { currency: 'EUR', total_share: 33.33 },
      { currency: 'USD', total_share: 66.66 },
    ]);
  });
});

describe('the filters', () => {
  // The amounts lie on both sides of each limit. Half a cent still counts as unpaid and a whole
  // cent as a part. Half a cent too much is still settled, a whole cent is overpaid.
  it.each<[MemberPaymentStatus, number[]]>([
    ['unpaid', [0.005]],
    ['partially-paid', [0.01, 99.995]],
    ['fully-paid', [100, 100.005]],
    ['overpaid', [100.01, 100.5]],
  ])('find what is %s of a share of 100', async (status, payouts) => {
    // All seven treatments are there for every status, so the test also shows that none is found
    // under a second one.
    for (const amount of [0.005, 0.01, 99.995, 100, 100.005, 100.01, 100.5]) {
      const id = String(amount);
      await addTreatment({ id, amount: 100, assigned_organization_member_profit_share: 1 });
      await addMoney(paid(100, { treatment_id: id }));
      await addMoney(toSamer(amount, { treatment_id: id }));
    }
    expect((await idsOf({ paymentStatuses: [status] })).sort()).toEqual(payouts.map(String).sort());
  });

  // Without a payment by the patient the realized share is 0, so nothing is left to pay. Of the
  // whole price it is 100, as an unset profit share means all of it.
  it('take what was never paid for as settled until unrealized shares count', async () => {
    await addTreatment({ id: 'crown', amount: 100 });
    expect(await idsOf({ paymentStatuses: ['unpaid'] })).toEqual([]);
    expect(await idsOf({ paymentStatuses: ['unpaid'] }, { includeUnrealized: true })).toEqual(['crown']);
  });

  // Local time, as the day filters begin at local midnight. Months count from 0, so 2 is March.
  const day = (date: number, hour = 0) => new Date(2026, 2, date, hour);
  // The range from the 3rd to the 4th must include `filling` at 23:00 on the 4th and leave out
  // `bridge` at 23:00 on the 2nd. `omar` has no profile row, so treatments must be listed even
  // when their patient is not found.
  it.each<[string, Partial<MemberTreatmentsFilters>, string[]]>([
    ['nothing', {}, ['planned', 'filling', 'crown', 'bridge']],
    ['nobody', { patientIds: [''] }, ['planned', 'filling', 'crown', 'bridge']],
    ['a patient', { patientIds: ['omar'] }, ['filling']],
    ['a service', { treatmentTypeIds: ['crown'] }, ['crown']],
    ['a currency', { currency: 'EUR' }, ['bridge']],
    ['what is over', { statuses: ['done'] }, ['filling']],
    ['days, the last one whole', { dates: { from: day(3), to: day(4) } }, ['filling', 'crown']],
    ['the day on which it was planned', { dates: { from: day(5), to: null } }, ['planned']],
  ])('keep the latest first: %s', async (_, filters, ids) => {
    const at = (date: number, hour: number) => day(date, hour).toISOString();
    await addTreatment({ id: 'crown', treatment_type_id: 'crown', starts_at: at(3, 9) });
    await addTreatment({ id: 'bridge', currency: 'EUR', starts_at: at(2, 23) });
    await addTreatment({ id: 'filling', patient_profile_id: 'omar', starts_at: at(4, 23), ends_at: at(4, 23) });
    await addTreatment({ id: 'planned', created_at: at(5, 9) });
    // Matches several of the filters, but must never appear because it belongs to another doctor.
    await addTreatment({ id: 'of a colleague', assigned_organization_member_id: 'rana', starts_at: at(3, 9) });
    expect(await idsOf(filters)).toEqual(ids);
  });
});

// The start lies a moment before the query runs, right at the limit between upcoming and ongoing.
it('finds a treatment that began just now among the ongoing ones', async () => {
  await addTreatment({ id: 'crown', starts_at: new Date().toISOString() });
  expect(await idsOf({ statuses: ['ongoing'] })).toEqual(['crown']);
  expect(await idsOf({ statuses: ['upcoming'] })).toEqual([]);
});

it('finds treatments by their patient, first by the whole name, however it is spelled, and not by their doctor', async () => {
  // Gives the doctor a name that could be found, so that the empty result for it below means
  // something.
  await insert('user_organization_associations', { id: 'samer', user_id: 'user', organization_id: 'clinic' });
  await insert('user_profiles', { id: 'profile', user_id: 'user', first_name: 'سامر' });
  const clinic = { organization_id: 'clinic', first_name: 'أحمد' };
  await insert('patient_profiles', { id: 'ahmad', ...clinic }, { id: 'longer', last_name: 'الحمصي', ...clinic });
  await addTreatment({ id: 'crown' });
  await addTreatment({ id: 'filling', patient_profile_id: 'ahmad', starts_at: '2026-03-02T09:00:00.000Z' });
  await addTreatment({ id: 'later', patient_profile_id: 'longer', starts_at: '2026-03-03T09:00:00.000Z' });
  // The search leaves out the hamza of the stored name. `filling` comes first though `later` is
  // newer, because its patient's whole name is what was searched for.
  expect(await idsOf({}, { searchText: 'احمد' })).toEqual(['filling', 'later']);
  expect(await idsOf({}, { searchText: 'سامر' })).toEqual([]);
});

// Dollars: (30 − 10) + (15 − 10) = 25 from two treatments. Euros: 12 − 10 = 2 from one, since the
// half cent too much on `settled` is within the tolerance.
it('adds up what was paid too much, whichever payments are listed', async () => {
  for (const [id, currency, payout] of [
    ['crown', 'USD', 30],
    ['bridge', 'USD', 15],
    ['filling', 'EUR', 12],
    ['settled', 'EUR', 10.005],
  ] as const) {
    await addTreatment({ id, currency, amount: 10 });
    await addMoney(paid(10, { treatment_id: id, currency }));
    await addMoney(toSamer(payout, { treatment_id: id, currency }));
  }
  const summary = (filters: Partial<MemberTreatmentsFilters>) =>
    createBuildMemberOverpaidSummaryQuery('samer', false, { ...NO_FILTERS, ...filters })(db).execute();
  // The filter by payment status is ignored here, while the one by currency below still applies.
  expect(await summary({ paymentStatuses: ['unpaid'] })).toEqual([
    { currency: 'EUR', count: 1, overpaid: 2 },
    { currency: 'USD', count: 2, overpaid: 25 },
  ]);
  expect(await summary({ currency: 'EUR' })).toHaveLength(1);
});

// One and two are words without a digit, 3 to 10 take the plural, and larger numbers the singular
// again, also 103.
it.each([
  [1, 'معالجة واحدة'],
  [2, 'معالجتين'],
  [7, '7 معالجات'],
  [11, '11 معالجة'],
  [103, '103 معالجة'],
])('counts %d treatments', (number, text) => expect(treatmentsCountText(number, String)).toBe(text));
