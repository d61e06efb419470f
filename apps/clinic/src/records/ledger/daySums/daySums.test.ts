/*
 * Checks the net totals per day against a test database, and the row-by-row sum used for files
 * against the same numbers. Most tests share the rows that are inserted once before them, so a row
 * added there can change several expectations. The helpers build local times and transactions, run
 * the query for eight fixed days and reduce its result to short pairs.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildTransactionsListQuery } from '../list/createBuildTransactionsListQuery';
import { EMPTY_TRANSACTION_FILTERS, type TransactionFilters } from '../transactionFilters';
import { createBuildDailyTransactionSumsQuery } from './createBuildDailyTransactionSumsQuery';
import { netOfRows } from './netOfRows';
import type { LedgerDay } from './sumsOfDays';

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());

/** A time on a day of March 2024, here. */
const at = (date: number, hour = 0, minute = 0) => new Date(2024, 2, date, hour, minute).toISOString();
/**
 * Each day ends at the instant the next begins, the last one at midnight of March 9. The fixed
 * zero in the date suits one-digit days only.
 */
const days = Array.from({ length: 8 }, (_, day): LedgerDay => [`2024-03-0${day + 1}`, at(day + 1), at(day + 2)]);

const sumsIn = async (currency: string, filters: Partial<TransactionFilters> = {}) => {
  const asked = { ...EMPTY_TRANSACTION_FILTERS, ...filters };
  const rows = await createBuildDailyTransactionSumsQuery('clinic', asked, currency, days)(db).execute();
  // Keyed by the day's number: "2024-03-05" becomes 5, with its total and its count of rows left
  // out. Days without a row get no key.
  return Object.fromEntries(
    rows.map((row) => [Number(row.group_date.slice(-2)), [row.total, row.missing_conversions]]),
  );
};

type Row = Partial<StoredRow<'transactions'>>;
/**
 * The id is made of kind, time and amount, so rows that share all three need their own id in
 * `more`, which is spread last and wins.
 */
const paid = (paid_at: string | null, kind: Row['kind'], amount: number, more: Row = {}): Row => ({
  id: `${kind}-${paid_at}-${amount}`,
  organization_id: 'clinic',
  currency: 'USD',
  paid_at,
  kind,
  amount,
  ...more,
});

beforeAll(async () => {
  // Relative to the real clock, because this treatment has to have ended just before the test
  // runs.
  const aMinuteAgo = new Date(Date.now() - 60_000).toISOString();
  await insert(
    'treatments',
    { id: 'done', patient_profile_id: 'layan', treatment_type_id: 'crown', starts_at: at(1), ends_at: aMinuteAgo },
    { id: 'ongoing', patient_profile_id: 'sami', treatment_type_id: 'filling', starts_at: at(1) },
  );
  // The rows at 0:30 and 23:30 both belong to day 1, while one at exactly midnight belongs to the
  // day that begins. The unpaid row and the one of another clinic must not reach day 7.
  await insert(
    'transactions',
    paid(at(1, 0, 30), 'paid_by_patient_to_organization', 100, { treatment_id: 'done', patient_profile_id: 'layan' }),
    paid(at(1, 23, 30), 'paid_by_organization_as_expense', 30, { treatment_id: 'done', expense_category_id: 'lab' }),
    paid(at(2), 'paid_by_patient_to_organization', 50, { currency: 'EUR', treatment_id: 'ongoing' }),
    paid(at(3), 'paid_by_patient_to_organization', 7, { id: 'converted', currency: 'EUR', wallet_id: 'safe' }),
    paid(at(4), 'transferred_out_of_wallet', 50, { wallet_id: 'safe' }),
    paid(at(4), 'transferred_into_wallet', 50),
    paid(at(5), 'paid_by_patient_to_organization', 250_000, { currency: 'SYP' }),
    paid(at(5), 'paid_by_organization_as_expense', 500, { currency: 'SYP_adjusted2026' }),
    paid(at(6), 'paid_by_patient_as_credit', 40, { patient_profile_id: 'sami' }),
    paid(at(7), 'paid_by_organization_to_organization_member', 20, { payee_organization_association_id: 'rana' }),
    paid(at(7), 'added_to_organization_capital', 5),
    paid(null, 'paid_by_organization_as_expense', 900, { due_at: at(7) }),
    paid(at(7), 'paid_by_patient_to_organization', 11, { organization_id: 'another' }),
  );
  const converted = { transaction_id: 'converted', currency: 'USD' };
  // Day 3 expects 9 for this payment: the amounts updated last beat the 99, and of the two updated
  // at the same time, the 9 is taken.
  await insert(
    'transaction_other_currency_amounts',
    { id: 'old', ...converted, amount: 99, updated_at: at(3) },
    { id: 'new', ...converted, amount: 8, updated_at: at(4) },
    { id: 'rival', ...converted, amount: 9, updated_at: at(4) },
  );
});

it('adds up each day in one currency, and says how many rows it leaves out', async () => {
  // Day 1 is 100 - 30, day 4 a transfer that cancels out, and day 7 is 5 - 20. Days 2 and 5 have
  // no value in dollars, so they show 0 with their rows counted as left out. Day 6 is absent, as
  // it has only a credit deposit.
  expect(await sumsIn('USD')).toEqual({
    1: [70, 0],
    2: [0, 1],
    3: [9, 0],
    4: [0, 0],
    5: [0, 2],
    7: [-15, 0],
  });
});

it('tells by how much the deposited credit of a day differs from the used one', async () => {
  // A clinic of its own keeps these rows out of the sums of the other tests.
  const credit = { organization_id: 'credits', patient_profile_id: 'sami' };
  const used = { ...credit, treatment_id: 'ongoing' };
  await insert(
    'transactions',
    paid(at(1), 'paid_by_patient_as_credit', 40, credit),
    paid(at(1), 'paid_by_patient_to_organization', 5, credit),
    paid(at(2), 'patient_credit_applied_to_treatment', 30, used),
    paid(at(3), 'paid_by_patient_as_credit', 10, credit),
    paid(at(3), 'patient_credit_applied_to_treatment', 10, used),
  );
  const build = createBuildDailyTransactionSumsQuery('credits', EMPTY_TRANSACTION_FILTERS, 'USD', days);
  const rows = await build(db).execute();
  // Day 1 counts the payment of 5 but not the deposit of 40. On day 2, using 30 of credit is
  // income and makes the difference negative. On day 3, 10 deposited and 10 used cancel out.
  expect(rows.map(({ total, credit_difference }) => [total, credit_difference])).toEqual([
    [5, 40],
    [30, -30],
    [10, 0],
  ]);
});

it.each([
  ['SYP_adjusted2026', 2000],
  ['SYP', 200_000],
])('counts a hundred old Syrian pounds as a new one, in %s', async (currency, total) => {
  // In new pounds, 250,000 / 100 - 500 = 2000; in old ones, 250,000 - 500 * 100 = 200,000. Neither
  // needs a recorded conversion.
  expect((await sumsIn(currency))[5]).toEqual([total, 0]);
});

it.each<[string, Partial<TransactionFilters>]>([
  ['nothing', {}],
  ['expenses', { transactionTypes: ['expense'] }],
  ['expenses without a category', { expenseCategoryIds: [null] }],
  ['a category', { expenseCategoryIds: ['lab'] }],
  ['a patient', { patientProfileIds: ['layan'] }],
  ['a service', { treatmentTypeIds: ['crown'] }],
  ['treatments that ended a minute ago', { treatmentStatuses: ['done'] }],
  ['ongoing treatments', { treatmentStatuses: ['ongoing'] }],
  ['a member', { beneficiaryMemberIds: ['rana'], transactionTypes: ['income'] }],
  ['a wallet', { walletKeys: ['safe'] }],
])('has totals for the same days as a list filtered by %s', async (_, filters) => {
  const asked = { ...EMPTY_TRANSACTION_FILTERS, ...filters };
  const build = createBuildTransactionsListQuery('clinic', asked, false, { sort: 'oldestPaid' });
  // Leaves out unpaid rows and credit deposits, which give a day no total.
  const listed = (await build(db, 'sqlite3', dbHelpers).execute()).flatMap(({ paid_at, kind }) =>
    paid_at && kind !== 'paid_by_patient_as_credit' ? [String(new Date(paid_at).getDate())] : [],
  );
  // Without this, a filter that matches nothing would pass by comparing two empty lists.
  expect(listed).not.toEqual([]);
  // Number-like keys come in ascending order, which the list matches by being sorted from the
  // oldest.
  expect(Object.keys(await sumsIn('USD', filters))).toEqual([...new Set(listed)]);
});

it.each([
  ['SYP', 200_000],
  ['SYP_adjusted2026', 2_000],
])('adds up old and new Syrian pounds in files as on the screen, in %s', (currency, total) => {
  const rows = [
    { kind: 'paid_by_patient_to_organization' as const, amount: 250_000, currency: 'SYP' as const },
    { kind: 'paid_by_organization_as_expense' as const, amount: 500, currency: 'SYP_adjusted2026' as const },
  ].map((row) => ({ ...row, paid_at: at(5), other_currency_amounts: [] }));
  // No converted amounts are recorded in these rows, so the sum has to fall back on the fixed rate
  // between the two pounds.
  const net = netOfRows(currency);
  for (const row of rows) net.add(row);
  expect(net.read()).toEqual({ total, missing: 0 });
});
