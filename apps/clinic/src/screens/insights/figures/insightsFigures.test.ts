/*
 * Checks the insights' figures against a second, plain calculation in JavaScript and against
 * numbers worked out by hand. For random clinics, `makeClinic` invents the rows and `store` writes
 * them to a fresh database; `shapeOf` then brings the result of the real statements into the form
 * of `slowFigures`, which works from the same rows in memory. The ids set up in `beforeEach` are
 * written into `slowFigures` as well, so the two have to change together. The other tests use
 * small clinics for single rules, such as rounding, exchange rates, the ledger's total and the
 * indexes that are read.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { beforeEach, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { dbHelpers } from '#/library/data/dbHelpers';
import type { BuildQuery } from '#/library/data/LiveQuery';
import { netOfRows } from '#/records/ledger/daySums/netOfRows';
import { createBuildTransactionsListQuery } from '#/records/ledger/list/createBuildTransactionsListQuery';
import { decodeTransactionRow } from '#/records/ledger/list/transactionRows';
import { EMPTY_TRANSACTION_FILTERS } from '#/records/ledger/transactionFilters';
import { NOW } from '#/records/treatments/status/treatmentStatus';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildInsightsQuery, type InsightsFigures, insightsStatements } from './createBuildInsightsQuery';
import * as queries from './insightsQueries';

type Row<Table extends TableName> = Partial<StoredRow<Table>>;
/**
 * The keys are the names of the tables, since `store` inserts each list under its key.
 */
type Clinic = {
  transactions: Row<'transactions'>[];
  treatments: Row<'treatments'>[];
  transaction_other_currency_amounts: Row<'transaction_other_currency_amounts'>[];
  treatment_other_currency_amounts: Row<'treatment_other_currency_amounts'>[];
};

let opened: Awaited<ReturnType<typeof openTestDatabase>>;
// Each test gets a database of its own, so ids may repeat from one test to the next. The indexes
// have to be there before the test of the query plan, which expects them by name.
beforeEach(async () => {
  opened = await openTestDatabase();
  await createListIndexes(opened.powersync);
  await opened.insert(
    'user_organization_associations',
    { id: 'owner', user_id: 'samer', organization_id: 'clinic', roles: '["doctor","owner"]' },
    { id: 'rana', user_id: 'rana', organization_id: 'clinic', roles: '["doctor"]' },
    { id: 'unnamed', user_id: 'unnamed', organization_id: 'clinic', roles: '["assistant"]' },
  );
  // `unnamed` has a profile without any name, and is therefore expected among the owner's figures,
  // under the member null.
  await opened.insert(
    'user_profiles',
    { id: 'samer', user_id: 'samer', first_name: 'سامر', last_name: null },
    { id: 'rana', user_id: 'rana', first_name: 'رنا', last_name: 'حداد' },
    { id: 'unnamed', user_id: 'unnamed', first_name: '', last_name: null },
  );
  const patients = ['layan', 'omar', 'huda'].map((id) => ({ id, organization_id: 'clinic', first_name: id }));
  // `stranger` belongs to another clinic: treatments of this patient must stay out of the sums
  // over the clinic's own patients.
  await opened.insert('patient_profiles', ...patients, { id: 'stranger', organization_id: 'other', first_name: 'x' });
  await opened.insert('treatment_types', ...['crown', 'bridge', 'filling'].map((id) => ({ id, name: id })));
  await opened.insert('treatment_type_categories', { id: 'fixed', organization_id: 'clinic', name: 'تعويضات' });
  // The customization of `filling` is another clinic's, so here that service must keep its own
  // name and have no category, although `fixed` exists.
  await opened.insert(
    'treatment_type_organization_customizations',
    { id: '1', treatment_type_id: 'crown', organization_id: 'clinic', name: 'تاج', category_id: 'fixed' },
    { id: '2', treatment_type_id: 'bridge', organization_id: 'clinic', name: '', category_id: 'fixed' },
    { id: '3', treatment_type_id: 'filling', organization_id: 'other', name: 'theirs', category_id: 'fixed' },
  );
  await opened.insert('expense_categories', {
    id: 'rent',
    organization_id: 'clinic',
    name: 'إيجار',
    hex_color: '#123456',
  });
  // Vitest runs a function returned from `beforeEach` after the test, which closes the database
  // even where the test failed.
  return () => opened.powersync.close();
});

/**
 * Both ends belong to the period; the last instant is a millisecond before June.
 */
const MAY = [new Date('2025-05-01T00:00:00.000Z'), new Date('2025-05-31T23:59:59.999Z')] as const;
type Period = readonly [Date | null, Date | null];

/**
 * A row without an `id` gets its index as one; an `id` of its own wins, because the row is spread
 * last. A table without rows is skipped.
 */
const store = async (clinic: Partial<Clinic>) => {
  for (const [table, rows] of Object.entries(clinic)) {
    if (rows.length > 0)
      await opened.insert(table as keyof Clinic, ...rows.map((row, id) => ({ id: `${id}`, ...row })));
  }
};

/**
 * `execute` gives a list with one entry, which holds all the panels.
 */
const readFigures = async (currency: string, [start, end]: Period) => {
  const [figures] = await createBuildInsightsQuery('clinic', currency, start, end)(opened.db).execute();
  return figures as InsightsFigures;
};

/** The definitions of the figures, row by row, without any regard to speed. */
const slowFigures = (clinic: Clinic, currency: string, [start, end]: Period) => {
  // Instants are compared as text. The empty string sorts before every ISO date and `~` after
  // every one, so an open end needs no case of its own.
  const [from, to] = [start?.toISOString() ?? '', end?.toISOString() ?? '~'];
  // A row without a date counts only if the period is open at both ends.
  const isWithin = (instant: string | null | undefined) =>
    instant ? instant >= from && instant <= to : !start && !end;
  type Priced = { id?: string; amount?: number | null; currency?: string | null };
  type Recorded = { currency?: string | null; amount?: number | null; updated_at?: string | null };
  // What an amount is worth in the wanted currency. The row's own currency comes first, then the
  // amount recorded last for it, and of several with the same date the highest. Only without a
  // record does the fixed rate between the two kinds of pound apply: 400 SYP are 4
  // SYP_adjusted2026.
  const worthOf = (row: Priced, recorded: Recorded[], wanted: string | null | undefined = currency) => {
    if (row.currency === wanted) return row.amount ?? 0;
    const [latest] = recorded
      .filter((other) => other.currency === wanted)
      .sort((a, b) => `${b.updated_at}`.localeCompare(`${a.updated_at}`) || Number(b.amount) - Number(a.amount));
    if (latest) return latest.amount ?? 0;
    if (row.currency === 'SYP' && wanted === 'SYP_adjusted2026') return Number(row.amount) / 100;
    if (row.currency === 'SYP_adjusted2026' && wanted === 'SYP') return Number(row.amount) * 100;
    // Null says that a conversion is missing, which `currencyDataStatus` counts. Amounts of null,
    // 0 or less need none: without a record, -400 EUR are worth 0 dollars and are not reported.
    return row.amount && row.amount > 0 ? null : 0;
  };
  // Old pounds shown in adjusted ones don't count as foreign, since the fixed rate is enough for
  // them. The other direction does count.
  const isForeign = (row: Priced) =>
    row.currency !== currency && !(row.currency === 'SYP' && currency === 'SYP_adjusted2026');

  // Keeps every period and organization at first, because a doctor's share depends on what was
  // paid before the period began. `money` below is the part that the panels show.
  const allMoney = clinic.transactions
    .filter((row) => row.paid_at)
    .map((row) => {
      const recorded = clinic.transaction_other_currency_amounts.filter((other) => other.transaction_id === row.id);
      return { ...row, recorded, worth: worthOf(row, recorded), isForeign: isForeign(row) };
    });
  const money = allMoney.filter((row) => row.organization_id === 'clinic' && isWithin(row.paid_at));
  const isIncome = ({ kind }: (typeof money)[number]) =>
    ['paid_by_patient_to_organization', 'patient_credit_applied_to_treatment'].includes(`${kind}`);
  const income = money.filter(isIncome);
  const allIncome = allMoney.filter(isIncome);
  const expenses = money.filter(({ kind }) => kind === 'paid_by_organization_as_expense');
  // What the owner is paid is no cost, so `owner` is left out here, and with it a payee who is no
  // member, such as `gone`.
  const payouts = money.filter(
    ({ kind, payee_organization_association_id: payee }) =>
      kind === 'paid_by_organization_to_organization_member' && ['rana', 'unnamed'].includes(`${payee}`),
  );
  // A missing conversion adds 0. Rounding comes after adding, not for each row.
  const sum = <T>(rows: T[], amountOf: (row: T) => number | null) =>
    roundToCents(rows.reduce((total, row) => total + (amountOf(row) ?? 0), 0));
  const worth = (row: (typeof money)[number]) => row.worth;

  // Works out each treatment alone, whether or not its patient is the clinic's; the panels choose
  // among them further down.
  const treatments = clinic.treatments.map((row) => {
    const of = (rows: typeof money) => rows.filter(({ treatment_id }) => treatment_id === row.id);
    const [paid, spent, given] = [of(income), of(expenses), of(payouts)];
    const recorded = clinic.treatment_other_currency_amounts.filter((other) => other.treatment_id === row.id);
    const doctor = row.assigned_organization_member_id;
    const price = worthOf(row, recorded);
    // In the treatment's own currency, whatever the rates were.
    const ownSum = (isAsked: (paidAt: string) => boolean) =>
      sum(
        of(allIncome).filter((one) => isAsked(`${one.paid_at}`)),
        (one) => worthOf(one, one.recorded, row.currency),
      );
    // What was still owed when the period began, and at least 0: of a price of 800 with 1200 paid
    // earlier, nothing is left. With an open start no payment is earlier, so the whole price is
    // left.
    const left = Math.max(Number(row.amount) - ownSum((paidAt) => paidAt < from), 0);
    const now = ownSum((paidAt) => paidAt >= from && paidAt <= to);
    // Brings the rest into the asked currency at the rate of the period's own payments, not at the
    // one recorded for the price. If 50 dollars are left and the 60 now paid are worth 7200
    // pounds, the limit is 50 * 7200 / 60 = 6000 pounds.
    const limit = row.currency === currency ? left : left * (sum(paid, worth) / now);
    // A treatment without a price has no limit. Nor has one whose payments add up to 0 in its own
    // currency, where dividing by `now` would give infinity or NaN.
    const hasNoLimit = row.amount === null || sum(paid, worth) <= 0 || (row.currency !== currency && now === 0);
    // Without an agreed share the doctor gets all of the income and bears none of the expenses.
    // With 0.5 for both, 1200 of income within the limit and 400 of expenses give 600 - 200 = 400.
    const share =
      Math.min(sum(paid, worth), hasNoLimit ? Number.POSITIVE_INFINITY : limit) *
        (row.assigned_organization_member_profit_share ?? 1) -
      sum(spent, worth) * (row.assigned_organization_member_expense_share ?? 0);
    // `share` is what the doctor earned, at least 0, and 0 for the owner or where no doctor is
    // assigned. `payouts` is what members were in fact paid for the treatment, so `profit` can
    // differ from what is left after `share`.
    return {
      ...row,
      isOurs: ['layan', 'omar', 'huda'].includes(`${row.patient_profile_id}`),
      price,
      isForeign: isForeign(row),
      spentRows: spent,
      givenRows: given,
      hasMoney: paid.length + spent.length + given.length > 0,
      hasIncomeOrExpenses: paid.length + spent.length > 0,
      income: sum(paid, worth),
      expenses: sum(spent, worth),
      payouts: sum(given, worth),
      profit: sum(paid, worth) - sum(spent, worth) - sum(given, worth),
      share: doctor && doctor !== 'owner' ? roundToCents(Math.max(share, 0)) : 0,
      category: ['crown', 'bridge'].includes(`${row.treatment_type_id}`) ? 'fixed' : null,
    };
  });
  type Treatment = (typeof treatments)[number];
  // A treatment belongs here through money in the period, whenever it began. `begun` below asks
  // only for its start, so a treatment may be in one list, in both or in neither.
  const ours = treatments.filter((row) => row.isOurs && row.hasMoney);
  const begun = treatments.filter((row) => row.isOurs && isWithin(row.starts_at));
  // Has no lower bound: a treatment that ended before the period still counts if money moved for
  // it within the period.
  const finished = ours.filter((row) => row.ends_at && (!end || row.ends_at <= to));
  // Gives an object by key, so the order of rows plays no part in the comparison. Rows without a
  // key come under the text `null`, as they do in `shapeOf`.
  const group = <T, Figures>(
    rows: T[],
    keyOf: (row: T) => string | null | undefined,
    figuresOf: (rows: T[]) => Figures,
  ) =>
    Object.fromEntries(
      [...new Set(rows.map(keyOf))].map((key) => [
        `${key ?? null}`,
        figuresOf(rows.filter((row) => keyOf(row) === key)),
      ]),
    );
  // The four numbers stand in the order of `PROFITS` in `shapeOf`; change both together.
  const profits = (memberPart: (row: Treatment) => number) => (rows: Treatment[]) => [
    sum(rows, (row) => row.income - row.expenses - memberPart(row)),
    sum(rows, (row) => row.income),
    sum(rows, (row) => row.expenses),
    sum(rows, memberPart),
  ];
  // A negative expense counts by its size here, but lowers `total_expenses` in the headline, which
  // uses `worth`.
  const absolute = (rows: typeof money) => sum(rows, (row) => Math.abs(row.worth ?? 0));
  // Members without a name or without a record, such as `unnamed` and `gone`, fall together under
  // null.
  const isNamed = (member: string | null | undefined) => (member === 'owner' || member === 'rana' ? member : null);
  // Tuples of member, profit, income and payout. Profit and income go to the doctor of the
  // treatment but a payout to whoever received it, so one treatment can add to the rows of two
  // members.
  const doctors = [
    ...ours.map((row) => [isNamed(row.assigned_organization_member_id), row.profit, row.income, 0] as const),
    ...ours.flatMap((row) =>
      row.givenRows.map((given) => [isNamed(given.payee_organization_association_id), 0, 0, given.worth] as const),
    ),
  ];
  const foreignMoney = [...income, ...expenses, ...payouts].filter((row) => row.isForeign);
  const foreignPrices = begun.filter((row) => row.isForeign);
  const countOf = (isOne: (row: Treatment) => unknown) => begun.filter(isOne).length;
  // Profits cover the clinic's own patients, while `total_expenses`, `expenseByTreatmentType` and
  // `topPatients` take all money of the period. An expense for a treatment of `stranger` thus
  // raises the expenses and lowers no profit. The counts by status are left out, as they depend on
  // the moment of the test. Without treatments the total amount is null, as SQL's `sum` is over no
  // rows.
  return {
    kpi: {
      total_org_profit:
        sum(ours, (row) => row.profit) -
        sum(
          expenses.filter((row) => !row.treatment_id),
          worth,
        ),
      total_doctor_profit: sum(ours, (row) => row.payouts),
      total_treatment_amount: sum(ours, (row) => row.price),
      total_collected: sum(ours, (row) => row.income),
      total_finished_treatment_amount: sum(finished, (row) => row.price),
      total_finished_collected: sum(finished, (row) => row.income),
      total_expenses: sum(expenses, worth),
      non_owner_doctor_profit: sum(ours, (row) => row.payouts),
      treatment_started_count: ours.length,
      patient_treated_count: new Set(ours.map((row) => row.patient_profile_id)).size,
      treatment_with_transactions_in_period_count: ours.length,
      patient_with_transactions_in_period_count: new Set(ours.map((row) => row.patient_profile_id)).size,
    },
    profitByCategory: group(
      begun,
      (row) => row.category,
      profits((row) => row.payouts),
    ),
    profitByTreatmentType: group(
      ours.filter((row) => row.hasIncomeOrExpenses),
      (row) => row.treatment_type_id,
      profits((row) => row.share),
    ),
    expenseByCategory: group(
      expenses,
      (row) => (row.lab_work_item_id ? '__lab_work__' : row.expense_category_id === 'rent' ? 'rent' : null),
      absolute,
    ),
    expenseByTreatmentType: group(
      treatments.filter((row) => row.spentRows.length > 0),
      (row) => row.treatment_type_id,
      (rows) => sum(rows, (row) => absolute(row.spentRows)),
    ),
    doctorPerformance: group(
      doctors,
      ([member]) => member,
      (rows) => [1, 2, 3].map((column) => sum(rows, (row) => Number(row[column]))),
    ),
    topPatients: group(
      income,
      (row) => (row.patient_profile_id === 'gone' ? null : row.patient_profile_id),
      (rows) => sum(rows, worth),
    ),
    treatmentStats: { total_count: begun.length, total_amount: begun.length ? sum(begun, (row) => row.price) : null },
    mostPerformedTypes: group(
      begun,
      (row) => row.treatment_type_id,
      (rows) => rows.length,
    ),
    currencyDataStatus: {
      has_mixed_currencies: Number(
        foreignMoney.some((row) => Number(row.worth) > 0) || foreignPrices.some((row) => Number(row.price) > 0),
      ),
      missing_treatment_conversions: countOf((row) => row.isForeign && row.price === null),
      missing_transaction_conversions: foreignMoney.filter((row) => row.worth === null).length,
    },
  };
};

/** The result of the statement, in the shape of `slowFigures`. */
const shapeOf = (figures: InsightsFigures) => {
  // With one column the value stands alone, with several they form an array, just as the callbacks
  // of `group` return them.
  const keyed = <Row>(rows: Row[], key: keyof Row, ...columns: (keyof Row)[]) =>
    Object.fromEntries(
      rows.map((row) => [
        `${row[key]}`,
        columns.length === 1 ? row[columns[0] as keyof Row] : columns.map((column) => row[column]),
      ]),
    );
  const PROFITS = ['org_profit', 'total_income', 'total_expenses', 'doctor_share'] as const;
  const { total_count, total_amount } = figures.treatmentStats;
  return {
    kpi: figures.kpi,
    profitByCategory: keyed(figures.profitByCategory, 'category_id', ...PROFITS),
    profitByTreatmentType: keyed(figures.profitByTreatmentType, 'treatment_type_id', ...PROFITS),
    expenseByCategory: keyed(figures.expenseByCategory, 'group_id', 'total_expenses'),
    expenseByTreatmentType: keyed(figures.expenseByTreatmentType, 'group_id', 'total_expenses'),
    doctorPerformance: keyed(figures.doctorPerformance, 'member_id', 'org_profit', 'total_collected', 'doctor_profit'),
    topPatients: keyed(figures.topPatients, 'patient_id', 'total_paid'),
    treatmentStats: { total_count, total_amount },
    mostPerformedTypes: keyed(figures.mostPerformedTypes, 'treatment_type_id', 'treatment_count'),
    currencyDataStatus: figures.currencyDataStatus,
  };
};

/** Picks pseudo-random choices, always the same ones for the same seed. */
const makeRandom = (seed: number) => {
  // The seed must not be 0: the state would stay 0, and every choice would be the first.
  let state = seed * 40_000_003;
  // The product stays far below 2 ** 53, so the arithmetic is exact and gives the same sequence
  // everywhere. The result is always less than 1, which keeps the index within the choices.
  const next = () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
  // Each call moves the sequence on. One more choice anywhere in `makeClinic` therefore changes
  // all that is drawn after it, for every seed. A value given twice is drawn twice as often.
  return <T>(...choices: readonly T[]): T => choices[Math.floor(next() * choices.length)] as T;
};

/**
 * Lie on both edges of May, a millisecond outside them and in the middle, so that a wrong
 * comparison at either end shows.
 */
const INSTANTS = [
  '2025-04-30T23:59:59.999Z',
  '2025-05-01T00:00:00.000Z',
  '2025-05-14T09:00:00.000Z',
  '2025-05-31T23:59:59.999Z',
  '2025-06-01T00:00:00.000Z',
  null,
];
// Floating point adds up these, their halves and their hundredths exactly.
const AMOUNTS = [0, 400, 800, 1200, 6400];

/**
 * Besides ordinary rows it makes those that a query easily gets wrong: ids that lead nowhere,
 * missing dates and prices, and now and then no treatments or no money at all.
 */
const makeClinic = (seed: number): Clinic => {
  const any = makeRandom(seed);
  const currency = () =>
    any('USD' as const, 'USD' as const, 'SYP' as const, 'SYP_adjusted2026' as const, 'EUR' as const);
  // Gives a row none, one or three recorded amounts. With two currencies and two dates to draw
  // from, several often compete, which tests how the latest is chosen. Nothing is recorded in EUR
  // or SYP.
  const recordedFor = (rows: { id?: string }[], key: string) =>
    rows.flatMap(({ id }) =>
      Array.from({ length: any(0, 0, 1, 3) }, (_, index) => ({
        id: `${id}-${index}`,
        [key]: id,
        currency: any('USD', 'SYP_adjusted2026'),
        amount: any(...AMOUNTS),
        updated_at: any('2025-05-01', '2025-05-02'),
      })),
    );
  const treatments = Array.from({ length: any(0, 8, 12) }, (_, id) => ({
    id: `treatment ${id}`,
    patient_profile_id: any('layan', 'layan', 'omar', 'huda', 'stranger', 'gone'),
    treatment_type_id: any('crown', 'bridge', 'filling', null),
    amount: any(...AMOUNTS, null),
    currency: currency(),
    starts_at: any(...INSTANTS),
    ends_at: any(...INSTANTS),
    assigned_organization_member_id: any('owner', 'rana', 'unnamed', 'gone', null),
    assigned_organization_member_profit_share: any(0.5, 0.25, null),
    assigned_organization_member_expense_share: any(0.5, null),
  }));
  // Some of this money must be ignored: another organization's, credit that a patient pays in, and
  // capital. The treatments are drawn from those made above, so they have to come first.
  const transactions = Array.from({ length: any(0, 40, 80, 80) }, (_, id) => ({
    id: `money ${id}`,
    organization_id: any('clinic', 'clinic', 'clinic', 'other'),
    kind: any(
      'paid_by_patient_to_organization' as const,
      'patient_credit_applied_to_treatment' as const,
      'paid_by_organization_as_expense' as const,
      'paid_by_organization_to_organization_member' as const,
      'paid_by_patient_as_credit' as const,
      'added_to_organization_capital' as const,
    ),
    amount: any(...AMOUNTS, -400, null),
    currency: currency(),
    paid_at: any(...INSTANTS),
    treatment_id: any(...treatments.map((row) => row.id), 'gone', null),
    patient_profile_id: any('layan', 'omar', 'gone', null),
    payee_organization_association_id: any('owner', 'rana', 'unnamed', 'gone', null),
    expense_category_id: any('rent', 'gone', null),
    lab_work_item_id: any('denture', null, null),
  }));
  return {
    treatments,
    transactions,
    treatment_other_currency_amounts: recordedFor(treatments, 'treatment_id'),
    transaction_other_currency_amounts: recordedFor(transactions, 'transaction_id'),
  };
};

// The seed is in the name of the test, so a clinic that fails can be made again from it alone.
it.each(Array.from({ length: 20 }, (_, seed) => seed + 1))(
  'gives random clinic %i the same figures as a slow calculation row by row',
  async (seed) => {
    const clinic = makeClinic(seed);
    await store(clinic);
    for (const currency of ['USD', 'SYP_adjusted2026']) {
      // May, open at the end, open at the start, and open at both: with the two currencies, eight
      // comparisons for each clinic.
      for (const period of [MAY, [MAY[0], null], [null, MAY[1]], [null, null]] as const) {
        expect(shapeOf(await readFigures(currency, period))).toEqual(slowFigures(clinic, currency, period));
      }
    }
  },
);

/**
 * `more` is spread last and so replaces the defaults, as the payment in SYP does below.
 */
const paid = (kind: Row<'transactions'>['kind'], amount: number, more: Row<'transactions'> = {}) =>
  ({ organization_id: 'clinic', paid_at: '2025-05-14', currency: 'USD', kind, amount, ...more }) as const;
const treatment = (id: string, treatment_type_id: string | null, more: Row<'treatments'> = {}) =>
  ({ id, treatment_type_id, patient_profile_id: 'layan', starts_at: '2025-05-14', ...more }) as const;

/**
 * Only `T` has money: 300 - 50 - 100 leaves a profit of 150, and the rent of 40 brings the
 * headline to 110. The 10 dollars from `omar` belong to no treatment, so they count as revenue but
 * not in `total_collected`. His 20 SYP have no recorded amount in dollars and count as 0.
 */
const EXAMPLE = {
  treatments: [
    treatment('T', 'crown', { amount: 500, currency: 'USD', assigned_organization_member_id: 'rana' }),
    treatment('bridge', 'bridge', { ends_at: '2025-05-15' }),
    treatment('filling', 'filling', { starts_at: '2025-05-20' }),
    treatment('other filling', 'filling'),
    treatment('unknown', null),
  ],
  transactions: [
    paid('paid_by_patient_to_organization', 300, { treatment_id: 'T', patient_profile_id: 'layan' }),
    paid('paid_by_patient_to_organization', 20, { patient_profile_id: 'omar', currency: 'SYP' }),
    paid('paid_by_patient_to_organization', 10, { patient_profile_id: 'omar' }),
    paid('paid_by_organization_as_expense', 50, { treatment_id: 'T', lab_work_item_id: 'crown' }),
    paid('paid_by_organization_to_organization_member', 100, {
      treatment_id: 'T',
      payee_organization_association_id: 'rana',
    }),
    paid('paid_by_organization_as_expense', 40, { expense_category_id: 'rent' }),
  ],
};

const PERIOD = ['clinic', 'USD', ...MAY] as const;
const NONE = { total_income: 0, total_expenses: 0, doctor_share: 0 };

// Only the columns named here are compared, but the number and order of rows must match. For the
// service `crown`, no agreed share means that the doctor earned all 300, hence 300 - 50 - 300 =
// -50. In the treatments by category, `org_profit` is a count: two fillings and the treatment
// without a service make 3. On May 15 the filling of May 20 is upcoming and the bridge that ends
// that day is done.
it.each<[string, BuildQuery<unknown>, object[]]>([
  [
    'the headline',
    queries.createBuildKPIQuery(...PERIOD),
    [
      {
        total_collected: 300,
        total_doctor_profit: 100,
        total_treatment_amount: 500,
        total_expenses: 90,
        total_org_profit: 110,
        treatment_started_count: 1,
        patient_treated_count: 1,
      },
    ],
  ],
  [
    'profit by category',
    queries.createBuildProfitByCategoryQueryFull(...PERIOD),
    [
      { category_name: 'تعويضات', org_profit: 150, total_income: 300, total_expenses: 50, doctor_share: 100 },
      { category_name: 'غير مصنف', org_profit: 0, ...NONE },
    ],
  ],
  [
    'profit by service, less what its doctor earned: all, where no share was agreed',
    queries.createBuildProfitByTreatmentTypeQuery(...PERIOD),
    [{ treatment_type_name: 'تاج', category_name: 'تعويضات', org_profit: -50, doctor_share: 300 }],
  ],
  [
    'profit by service, less what its doctor was paid',
    queries.createBuildProfitByServiceQuery(...PERIOD),
    [{ service_name: 'تاج', org_profit: 150, doctor_share: 100 }],
  ],
  [
    'treatments by category',
    queries.createBuildProfitByCategoryQuery(...PERIOD),
    [
      { category_name: 'غير مصنف', org_profit: 3, ...NONE },
      { category_name: 'تعويضات', org_profit: 2, ...NONE },
    ],
  ],
  [
    'revenue by service, in that currency alone',
    queries.createBuildRevenueByServiceQuery(...PERIOD),
    [
      { treatment_type_id: 'crown', service_name: 'تاج', revenue: 300 },
      { treatment_type_id: null, service_name: null, revenue: 10 },
    ],
  ],
  [
    'expenses by category',
    queries.createBuildExpenseByCategoryQuery(...PERIOD),
    [
      { group_id: '__lab_work__', group_name: 'أعمال مخبرية', hex_color: '#0d9488', total_expenses: 50 },
      { group_id: 'rent', group_name: 'إيجار', hex_color: '#123456', total_expenses: 40 },
    ],
  ],
  [
    'doctors',
    queries.createBuildDoctorPerformanceQuery(...PERIOD),
    [{ first_name: 'رنا', last_name: 'حداد', org_profit: 150, total_collected: 300, doctor_profit: 100 }],
  ],
  [
    'the patient who paid most',
    queries.createBuildTopPatientsQuery(...PERIOD, 1),
    [{ patient_id: 'layan', first_name: 'layan', total_paid: 300 }],
  ],
  [
    'treatments as they stand on a day',
    queries.createBuildTreatmentStatsQuery(...PERIOD, '2025-05-15'),
    [{ total_count: 5, upcoming_count: 1, ongoing_count: 3, done_count: 1, total_amount: 500, avg_amount: 100 }],
  ],
  [
    'the services that were begun most often, by their names',
    queries.createBuildMostPerformedTreatmentTypesQuery('clinic', ...MAY, 1),
    [{ treatment_type_name: 'filling', category_name: null, treatment_count: 2 }],
  ],
])('calculates for a small clinic: %s', async (_, build, expected) => {
  await store(EXAMPLE);
  expect(await build(opened.db, 'sqlite3', dbHelpers).execute()).toMatchObject(expected);
});

// Both instants are taken from the clock before the figures are read, so by then the first
// treatment has begun and the second has ended, if only by milliseconds. Comparing whole days
// could not tell such cases apart.
it('counts a treatment by its status at this moment, as its page does', async () => {
  const [justNow, earlier] = [new Date().toISOString(), '2025-05-01T00:00:00.000Z'];
  const ofLayan = { patient_profile_id: 'layan', treatment_type_id: 'crown', amount: 100, currency: 'USD' };
  await store({
    treatments: [
      { ...ofLayan, id: 'added', starts_at: justNow },
      { ...ofLayan, id: 'ended', starts_at: earlier, ends_at: justNow },
    ],
  });
  const { treatmentStats } = await readFigures('USD', [null, null]);
  expect(treatmentStats).toMatchObject({ upcoming_count: 0, ongoing_count: 1, done_count: 1 });
});

it('adds up the expenses that the clinic’s ledger lists for the same days', async () => {
  const clinic = makeClinic(7);
  // Leaves each transaction at most one recorded amount, so the choice between several plays no
  // part in this comparison.
  const amounts = clinic.transaction_other_currency_amounts.filter(({ id }) => id?.endsWith('-0'));
  await store({ ...clinic, transaction_other_currency_amounts: amounts });
  const days = { startDate: MAY[0].toISOString(), endDate: MAY[1].toISOString() };
  const list = createBuildTransactionsListQuery('clinic', { ...EMPTY_TRANSACTION_FILTERS, ...days }, true, {
    sort: 'oldestPaid',
  });
  const rows = await list(opened.db, 'sqlite3', dbHelpers).execute();
  const spent = rows.filter(({ kind }) => kind === 'paid_by_organization_as_expense').map(decodeTransactionRow);
  const net = netOfRows('USD');
  for (const row of spent) net.add(row);
  const { kpi } = await readFigures('USD', MAY);
  // Guards against a seed that yields hardly any expenses, where equal totals would prove little.
  expect(spent.length).toBeGreaterThan(3);
  // Expenses lower the ledger's net, hence the minus.
  expect(kpi.total_expenses).toBe(-net.read().total);
});

it('reads money and treatments, of which a clinic has hundreds of thousands, from indexes alone', async () => {
  for (const [start, end] of [MAY, [null, null]]) {
    const asked = { organizationId: 'clinic', currency: 'USD', start: start ?? null, end: end ?? null, at: NOW };
    const { earned, others } = insightsStatements(opened.db, asked);
    // Asks SQLite for its plan without running the statement. Full scans are kept in the list too,
    // so that one would fail the comparison, and the conditions in brackets are cut off. The order
    // of the steps matters.
    const scansOf = async ({ compile }: typeof earned | typeof others) => {
      const { sql, parameters } = compile();
      const plan = await opened.powersync.getAll<{ detail: string }>(`explain query plan ${sql}`, [...parameters]);
      const scans = plan.filter(({ detail }) => /^(SCAN|SEARCH) ps_data__(transactions|treatments) /.test(detail));
      return scans.map(({ detail }) => detail.replace(/ \(.*/, ''));
    };
    const money = 'SEARCH ps_data__transactions USING COVERING INDEX transaction_order';
    // With an open start there is no earlier payment to look up, which saves one of the two
    // searches by treatment.
    expect(await scansOf(earned)).toEqual([
      money,
      'SEARCH ps_data__treatments USING COVERING INDEX treatment_earnings',
      // What was paid before the period, and within it for a price in another currency.
      ...Array(start ? 2 : 1).fill('SEARCH ps_data__transactions USING INDEX ps_data__transactions__treatment'),
    ]);
    // The last entry leaves open whether the index is searched or scanned, as the period may have
    // no bounds.
    expect(await scansOf(others)).toEqual([
      money,
      'SEARCH ps_data__transactions USING COVERING INDEX ps_data__transactions__lab_work_item',
      expect.stringContaining('ps_data__treatments USING COVERING INDEX treatment_starts'),
    ]);
  }
});

// The dollar was worth 110 pounds when the price was agreed and 120 at the last payment. Half of
// the 50 dollars still owed is 25 dollars, or 3000 pounds at the later rate. Taking the recorded
// amounts instead, 11,000 - 5500, would give the doctor only 2750.
it('shares all that was paid of a price, also where the exchange rate has changed since it was agreed', async () => {
  const pounds = { currency: 'SYP_adjusted2026', updated_at: '2025-05-14' } as const;
  await store({
    treatments: [
      treatment('T', 'crown', {
        amount: 100,
        currency: 'USD',
        assigned_organization_member_id: 'rana',
        assigned_organization_member_profit_share: 0.5,
      }),
    ],
    treatment_other_currency_amounts: [{ treatment_id: 'T', amount: 11_000, ...pounds }],
    transactions: [
      paid('paid_by_patient_to_organization', 50, { id: 'first', treatment_id: 'T', paid_at: '2025-04-14' }),
      paid('paid_by_patient_to_organization', 60, { id: 'last', treatment_id: 'T' }),
    ],
    transaction_other_currency_amounts: [
      { transaction_id: 'first', amount: 5500, ...pounds },
      { transaction_id: 'last', amount: 7200, ...pounds },
    ],
  });
  // Of the last 60 dollars, the patient paid 10 too much.
  for (const [currency, share] of [
    ['USD', 25],
    ['SYP_adjusted2026', 3000],
  ] as const) {
    expect((await readFigures(currency, MAY)).profitByTreatmentType).toMatchObject([{ doctor_share: share }]);
  }
});

// `createBuildInsightsQuery` compiles just one of its statements, which stands for the whole, so
// that one has to differ from the SQL of the others.
it('gives each query SQL of its own, by which live queries are told apart', () => {
  const builds = [createBuildInsightsQuery, queries.createBuildKPIQuery, queries.createBuildDoctorPerformanceQuery];
  const statements = builds.map((create) => create(...PERIOD)(opened.db).compile().sql);
  expect(new Set(statements).size).toBe(builds.length);
});

// 0.3 - 0.1 - 0.2 comes out slightly below 0 in floating point. `toEqual` tells -0 from 0, so this
// fails if a rounded -0 gets through.
it('gives a profit of exactly 0 where all income was spent', async () => {
  const treatment_id = 'T';
  await store({
    treatments: [treatment(treatment_id, 'crown')],
    transactions: [
      paid('paid_by_patient_to_organization', 0.3, { treatment_id }),
      paid('paid_by_organization_as_expense', 0.1, { treatment_id }),
      paid('paid_by_organization_to_organization_member', 0.2, {
        treatment_id,
        payee_organization_association_id: 'rana',
      }),
    ],
  });
  const { kpi, profitByCategory } = await readFigures('USD', MAY);
  expect([kpi.total_org_profit, profitByCategory[0]?.org_profit]).toEqual([0, 0]);
});

// The first and last instants of May count, while June, the cancelled appointment and the other
// clinic's patient don't. Days without appointments are not listed, and the rest come in order of
// date.
it('counts the appointments of each day that were not cancelled', async () => {
  const at = (id: string, starts_at: string, more: Row<'patient_appointments'> = {}) =>
    ({ id, starts_at, patient_profile_id: 'layan', ...more }) as const;
  await opened.insert(
    'patient_appointments',
    at('last', '2025-05-31T23:59:59.999Z'),
    at('first', '2025-05-01T00:00:00.000Z'),
    at('second', '2025-05-01T21:30:00.000Z'),
    at('cancelled', '2025-05-02T08:00:00.000Z', { canceled_at: '2025-05-01' }),
    at('theirs', '2025-05-02T08:00:00.000Z', { patient_profile_id: 'stranger' }),
    at('june', '2025-06-01T00:00:00.000Z'),
  );
  const build = queries.createBuildAppointmentsCalendarQuery('clinic', ...MAY);
  expect(await build(opened.db, 'sqlite3', dbHelpers).execute()).toEqual([
    { date: '2025-05-01', count: 2 },
    { date: '2025-05-31', count: 1 },
  ]);
});
