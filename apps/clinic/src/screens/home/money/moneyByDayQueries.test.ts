/*
 * Runs the queries for money by day against one shared set of transactions. The set mixes rows
 * that belong to a series with rows that must be left out, such as other clinics, currencies,
 * kinds and dates just outside the month. The time zone is fixed to New York to show that days are
 * counted by local time. No test changes the data, so it is inserted once.
 */
import type { TransactionKind } from '@quorvelane/domain/transactionKinds';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  createBuildCurrenciesQuery,
  createBuildMoneyByDayQuery,
  createBuildPaidExpensesQuery,
  createBuildPaidRevenueQuery,
  createBuildPredictedExpensesQuery,
  createBuildPredictedIncomeQuery,
} from './moneyByDayQueries';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

/**
 * `more` is spread last, so it can replace the clinic or the currency as well as add a treatment.
 */
const row = (
  kind: TransactionKind,
  amount: number,
  dates: { paid_at?: string; due_at?: string },
  more: object = {},
) => ({ id: crypto.randomUUID(), organization_id: 'noor', kind, amount, currency: 'USD', ...dates, ...more });

const LATE_ON_14TH = '2025-05-15T03:30:00.000Z';
/**
 * Local May in New York, four hours behind UTC. The end is the last millisecond of 31 May, because
 * the queries include both limits.
 */
const [START, END] = [new Date('2025-05-01T04:00:00.000Z'), new Date('2025-06-01T03:59:59.999Z')];

beforeAll(async () => {
  // In New York, half past eleven in the evening is already the next day in UTC.
  vi.stubEnv('TZ', 'America/New_York');
  database = await openTestDatabase();
  const paid_at = LATE_ON_14TH;
  const due_at = '2025-05-20T12:00:00.000Z';
  // With a price of 0, a patient owes nothing for this treatment, whatever was promised.
  await database.insert('treatments', { id: 'free', amount: 0, currency: 'USD' });
  // The 5 and the 6 lie exactly on the limits and count; the two payments of 1,000 lie one
  // millisecond outside and do not. The applied credit has a due date as well, but since it is
  // paid it must stay out of the expected series. The amounts of 10,000 are of kinds that belong
  // to no series, and are large enough to spoil any sum they slip into.
  await database.insert(
    'transactions',
    row('paid_by_patient_to_organization', 100, { paid_at }),
    row('patient_credit_applied_to_treatment', 30, { paid_at, due_at }),
    row('paid_by_patient_to_organization', 5, { paid_at: START.toISOString() }),
    row('paid_by_patient_to_organization', 6, { paid_at: END.toISOString() }),
    row('paid_by_patient_to_organization', 1_000, { paid_at: '2025-05-01T03:59:59.999Z' }),
    row('paid_by_patient_to_organization', 1_000, { paid_at: '2025-06-01T04:00:00.000Z' }),
    row('paid_by_organization_as_expense', 40, { paid_at }),
    row('paid_by_organization_to_organization_member', 20, { paid_at }),
    // Money that was given back, entered as negative payments.
    row('paid_by_patient_to_organization', -7, { paid_at }),
    row('paid_by_patient_to_organization', -8, { due_at }, { treatment_id: 'free' }),
    row('paid_by_patient_to_organization', 70, { due_at }),
    // Paid off otherwise: the patient no longer pays what was promised, but gets back what was too much.
    row('paid_by_patient_to_organization', 500, { due_at }, { treatment_id: 'free' }),
    row('paid_by_organization_as_expense', 50, { due_at }, { treatment_id: 'free' }),
    row('paid_by_organization_to_organization_member', 9, { due_at }),
    ...(['paid_by_patient_as_credit', 'added_to_organization_capital', 'transferred_into_wallet'] as const).map(
      (kind) => row(kind, 10_000, { paid_at }),
    ),
    ...(['deducted_from_organization_capital', 'transferred_out_of_wallet'] as const).flatMap((kind) => [
      row(kind, 10_000, { paid_at }),
      row(kind, 10_000, { due_at }),
    ]),
    row('paid_by_patient_to_organization', 900, { paid_at }, { currency: 'SYP' }),
    row('paid_by_patient_to_organization', 1, { paid_at }, { organization_id: 'yasmin' }),
    row('paid_by_patient_to_organization', 1, { paid_at: '2020-01-01T00:00:00.000Z' }, { currency: 'EUR' }),
  );
});
// The stubbed zone would otherwise outlast these tests.
afterAll(async () => {
  await database.powersync.close();
  vi.unstubAllEnvs();
});

const [ON_14TH, ON_20TH] = ['2025-05-14', '2025-05-20'];

// Each entry holds the day, the sum and the number of rows. On the 14th, income is 100 + 30, and
// the -7 that was given back lowers the expenses to 53 instead of reducing income. On the 20th,
// the -8 yet to be given back raises the expected expenses to 67, and the promise of 500 for the
// free treatment adds nothing to the expected income of 70.
it.each([
  [
    'paid revenue',
    createBuildPaidRevenueQuery,
    [
      ['2025-05-01', 5, 1],
      [ON_14TH, 130, 2],
      ['2025-05-31', 6, 1],
    ],
  ],
  ['paid expenses', createBuildPaidExpensesQuery, [[ON_14TH, 40 + 20 - 7, 3]]],
  ['expected income', createBuildPredictedIncomeQuery, [[ON_20TH, 70, 1]]],
  ['expected expenses', createBuildPredictedExpensesQuery, [[ON_20TH, 50 + 9 + 8, 3]]],
])('adds up the %s of a clinic by local days', async (_name, createBuild, expected) => {
  // The builder takes the period, currency and clinic first; the function it returns takes the
  // database, the dialect and the helpers that work out local days.
  const rows = await createBuild(START, END, 'USD', 'noor')(database.db, 'sqlite3', dbHelpers).execute();
  expect(rows.map((day) => [day.transaction_date, day.daily_amount, day.transaction_count])).toEqual(expected);
});

it('adds up the money of all clinics when none is given', async () => {
  const rows = await createBuildPaidRevenueQuery(START, END, 'USD')(database.db, 'sqlite3', dbHelpers).execute();
  // The 130 of the first clinic and the 1 of the second. Other currencies still stay out.
  expect(rows.find(({ transaction_date }) => transaction_date === ON_14TH)?.daily_amount).toBe(131);
});

it('returns all four series in one query', async () => {
  const rows = await createBuildMoneyByDayQuery(START, END, 'USD', 'noor')(database.db, 'sqlite3', dbHelpers).execute();
  // Three days of paid income and one day for each of the other three series. Days without money
  // give no row.
  expect(rows).toHaveLength(6);
  expect(rows).toContainEqual({ series: 'expectedIncome', daily_amount: 70, transaction_date: ON_20TH });
});

// Across all clinics, EUR and SYP have one row each, so the tie is settled by the alphabet. With
// the period, EUR drops out because its only payment dates from 2020.
it.each([
  [undefined, undefined, ['USD', 'EUR', 'SYP']],
  ['yasmin', undefined, ['USD']],
  ['noor', { start: START, end: END }, ['USD', 'SYP']],
])('lists the currencies of clinic %s in %j, the most frequent first', async (organizationId, period, currencies) => {
  const rows = await createBuildCurrenciesQuery(organizationId, period)(database.db).execute();
  expect(rows.map(({ currency }) => currency)).toEqual(currencies);
});
