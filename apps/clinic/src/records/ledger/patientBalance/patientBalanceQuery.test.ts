/*
 * Runs the patient balance query on a test database and compares the sums it returns for each
 * currency. The tests insert treatments and payments through small helpers whose defaults describe
 * one patient, a USD treatment created on 1 March and a payment made on 2 March, so a case spells
 * out only what differs. They then read the balance as a given viewer, with given filters and
 * scope. The database is opened before each test and closed after it. The last test leaves the
 * balance aside and checks the charge date of lab work.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { labWorkItemChargeDateSql } from '#/records/money/chargeDateSql';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  createBuildPatientBalanceQuery,
  type PatientBalanceFilters,
  type PatientBalanceScope,
} from './createBuildPatientBalanceQuery';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

/**
 * Since `others` is true for bills, payments without a treatment count too, as long as nothing
 * narrows the query.
 */
const EVERYTHING = {
  bills: { memberId: 'me', own: true, others: true },
  prices: { own: true, others: true },
  toothNumbering: 'iso_3950' as const,
};

/** Local days, as the filters store them. */
const day = (date: number) => new Date(2026, 2, date).toISOString();
/**
 * An instant within a local day: `hour(9, 23)` is still on the 9th, one hour before `day(10)`.
 */
const hour = (date: number, hours: number) => new Date(2026, 2, date, hours).toISOString();

/**
 * `given` is spread last and so overrides the defaults; the cast lets a test leave columns out.
 */
const treat = (id: string, amount: number | null, given: object = {}) =>
  database.db
    .insertInto('treatments')
    .values({ id, patient_profile_id: 'rana', amount, currency: 'USD', created_at: day(1), ...given } as never)
    .execute();
/**
 * A null `treatment_id` gives a payment that belongs to the patient alone. The random id allows
 * several payments of one treatment; a test sets its own where another row must refer to it.
 */
const pay = (treatment_id: string | null, amount: number | null, given: object = {}) =>
  database.db
    .insertInto('transactions')
    .values({
      id: crypto.randomUUID(),
      kind: 'paid_by_patient_to_organization',
      patient_profile_id: 'rana',
      treatment_id,
      amount,
      currency: 'USD',
      paid_at: day(2),
      ...given,
    } as never)
    .execute();

/**
 * The first pair runs up to the end of the period, the second covers only what falls within it.
 * Without a start date the two pairs are equal.
 */
type Sums = [cost: number, paid: number, periodCost: number, periodPaid: number];
/**
 * Null filters stay null, while an object gets null dates for those it leaves out. The result is
 * keyed by currency, so the order of the rows is not checked.
 */
const balance = async (
  filters: Partial<PatientBalanceFilters> | null = null,
  scope: Partial<PatientBalanceScope> = {},
  viewer = EVERYTHING,
) => {
  const given = { patientId: 'rana', treatmentId: null, ...scope };
  const period = filters && { startDate: null, endDate: null, ...filters };
  const rows = await createBuildPatientBalanceQuery({ ...given, filters: period }, viewer)(database.db).execute();
  return Object.fromEntries(
    rows.map((row): [string, Sums] => [
      row.currency,
      [row.total_cost, row.total_paid, row.period_cost, row.period_paid],
    ]),
  );
};

it('sums what one patient owes and has paid, in each currency', async () => {
  // Without rows there is no group, so the result has no currency at all rather than zeros.
  expect(await balance()).toEqual({});
  await treat('crown', 500);
  await treat('filling', 100);
  await treat('free', null);
  // Another patient's treatment, and its payment below, must add nothing to the EUR sums.
  await treat('other', 7000, { currency: 'EUR', patient_profile_id: 'samer' });
  await treat('plate', 900_000, { currency: 'SYP_adjusted2026' });
  expect(await balance()).toEqual({ SYP_adjusted2026: [900_000, 0, 900_000, 0], USD: [600, 0, 600, 0] });
  // Only the first two payments count, 200 + 50 = 250. Of the three of 1000, one has no payment
  // date and the others are of kinds that do not pay for a treatment.
  await pay('crown', 200);
  await pay('crown', 50, { kind: 'patient_credit_applied_to_treatment' });
  await pay('crown', 1000, { paid_at: null });
  await pay('crown', 1000, { kind: 'paid_by_organization_as_expense' });
  await pay('crown', 1000, { kind: 'paid_by_patient_as_credit' });
  await pay('other', 7000, { currency: 'EUR', patient_profile_id: 'samer' });
  // Belongs to no treatment and so counts in its own currency: EUR appears with a cost of 0 and 30
  // paid.
  await pay(null, 30, { currency: 'EUR' });
  expect(await balance()).toEqual({
    EUR: [0, 30, 0, 30],
    SYP_adjusted2026: [900_000, 0, 900_000, 0],
    USD: [600, 250, 600, 250],
  });
});

it('counts a payment in the currency of its treatment, as it was last converted', async () => {
  await treat('crown', 100);
  await pay('crown', 50, { id: 'converted', currency: 'EUR' });
  await pay('crown', 70, { currency: 'EUR' });
  await pay('crown', 5, { currency: null });
  // Two conversions of the same payment into the same currency: the one with the later
  // `updated_at` has to win.
  for (const [id, amount, updated_at] of [
    ['old', 1, day(2)],
    ['new', 55, day(3)],
  ] as const) {
    await database.db
      .insertInto('transaction_other_currency_amounts')
      .values({ id, transaction_id: 'converted', currency: 'USD', amount, updated_at })
      .execute();
  }
  // 55 from the newer conversion, 0 for the 70 EUR that have no amount in USD, and 5 for the
  // payment without a currency make 60.
  expect(await balance()).toEqual({ USD: [100, 60, 100, 60] });
});

// An `endDate` of `day(12)` includes the whole of the 12th. What comes later is in no sum; what
// came before the start is only in the first pair.
it.each<[string, () => Promise<unknown>, Partial<PatientBalanceFilters>, Record<string, Sums>]>([
  [
    'a payment at the very end of the last day, and one at the midnight after it',
    async () => {
      await treat('crown', 100, { starts_at: day(10) });
      // One millisecond before midnight still belongs to the 12th, so these 10 count; the 20 at
      // midnight itself do not.
      await pay('crown', 10, { paid_at: new Date(new Date(2026, 2, 13).getTime() - 1).toISOString() });
      await pay('crown', 20, { paid_at: day(13) });
    },
    { startDate: day(10), endDate: day(12) },
    { USD: [100, 10, 100, 10] },
  ],
  [
    'a treatment from before that is first paid within',
    async () => {
      // Charged at 23:00 on the 9th: the 100 are in the running total, but the cost within the
      // period is 0.
      await treat('crown', 100, { starts_at: hour(9, 23) });
      await pay('crown', 10, { paid_at: day(10) });
    },
    { startDate: day(10), endDate: day(12) },
    { USD: [100, 10, 0, 10] },
  ],
  [
    'a treatment entered within that was paid in advance before',
    async () => {
      // Created on the 11th, but the payment on the 9th moves the charge before the period. Within
      // it only the later 60 remain, while the running total has 40 + 60 = 100.
      await treat('crown', 100, { created_at: day(11) });
      await pay('crown', 40, { paid_at: day(9) });
      await pay('crown', 60, { paid_at: day(11) });
    },
    { startDate: day(10), endDate: day(12) },
    { USD: [100, 100, 0, 60] },
  ],
  [
    'a treatment that begins after it, unpaid, and one that is paid in advance within',
    async () => {
      // Starts at the first instant after the period and has no payment, so its 1000 are not
      // charged yet. The crown starts later still, but its payment on the 12th brings its charge
      // into the period.
      await treat('later', 1000, { starts_at: day(13) });
      await treat('crown', 100, { starts_at: day(20) });
      await pay('crown', 10, { paid_at: day(12) });
    },
    { startDate: day(10), endDate: day(12) },
    { USD: [100, 10, 100, 10] },
  ],
  [
    'a currency in which all happened before',
    async () => {
      // USD has a running total but no row within the period, so the `having` clause drops the
      // currency entirely.
      await treat('crown', 100, { starts_at: day(3) });
      await pay('crown', 10, { paid_at: day(3) });
      await treat('plate', 5, { starts_at: day(10), currency: 'EUR' });
    },
    { startDate: day(10) },
    { EUR: [5, 0, 5, 0] },
  ],
  [
    'all up to a day',
    async () => {
      // With no start, all rows up to the end count as within the period; only the payment on the
      // 13th is left out.
      await treat('crown', 100, { starts_at: day(3) });
      await pay('crown', 10, { paid_at: day(11) });
      await pay('crown', 20, { paid_at: day(13) });
    },
    { endDate: day(12) },
    { USD: [100, 10, 100, 10] },
  ],
])('in a period: %s', async (_, record, period, expected) => {
  await record();
  expect(await balance(period)).toEqual(expected);
});

// Empty lists filter nothing, so the last case still includes the 7 EUR paid without a treatment.
// The open treatment's page excludes them just as a filter does.
it.each<[string, Partial<PatientBalanceFilters>, Partial<PatientBalanceScope>, Record<string, Sums>]>([
  ['a treatment’s page', {}, { treatmentId: 'crown' }, { USD: [100, 10, 100, 10] }],
  ['one treatment', { treatmentId: 'plate' }, {}, { USD: [30, 0, 30, 0] }],
  ['a service', { treatmentTypeIds: ['crowns'] }, {}, { USD: [100, 10, 100, 10] }],
  ['a status', { treatmentStatuses: ['done'] }, {}, { USD: [30, 0, 30, 0] }],
  ['nothing', { treatmentTypeIds: [], treatmentStatuses: [] }, {}, { EUR: [0, 7, 0, 7], USD: [130, 10, 130, 10] }],
])(
  'filters by %s; only without a filter do payments without a treatment count',
  async (_, filters, scope, expected) => {
    await treat('crown', 100, { treatment_type_id: 'crowns' });
    // The end on 2 March makes the plate match the status `done`; the crown has no end and does
    // not.
    await treat('plate', 30, { treatment_type_id: 'plates', ends_at: day(2) });
    await pay('crown', 10);
    await pay(null, 7, { currency: 'EUR' });
    expect(await balance(filters, scope)).toEqual(expected);
  },
);

it('leaves out treatments of which the viewer does not read what was paid', async () => {
  await treat('mine', 100, { assigned_organization_member_id: 'me' });
  await treat('theirs', 700, { assigned_organization_member_id: 'you' });
  await treat('nobody’s', 50);
  await pay('mine', 10);
  await pay('theirs', 10);
  await pay(null, 10);
  // Without the right to others' bills, the treatments assigned to `you` and to nobody drop out
  // with their payments. The payment without a treatment goes too, which leaves 100 and 10.
  const doctor = { ...EVERYTHING, bills: { memberId: 'me', own: true, others: false } };
  expect(await balance(null, {}, doctor)).toEqual({ USD: [100, 10, 100, 10] });
});

it('charges lab work that is paid in advance with its first payment', async () => {
  const { db } = database;
  await db
    .insertInto('lab_work_items')
    .values([
      { id: 'advance', created_at: day(5) },
      { id: 'paid later', created_at: day(5) },
      { id: 'unpaid', created_at: day(5) },
    ] as never)
    .execute();
  const expense = { kind: 'paid_by_organization_as_expense' };
  await pay(null, 1, { ...expense, lab_work_item_id: 'advance', paid_at: day(3) });
  await pay(null, 1, { ...expense, lab_work_item_id: 'advance', paid_at: day(4) });
  await pay(null, 1, { ...expense, lab_work_item_id: 'paid later', paid_at: day(6) });
  await pay(null, 1, { ...expense, lab_work_item_id: 'unpaid', paid_at: null });
  const charged = db.selectFrom('lab_work_items').select(['id', labWorkItemChargeDateSql.as('at')]);
  // The earlier of creation and first payment wins: the 3rd before the 5th for `advance`, but the
  // 5th before the 6th for `paid later`. An expense without a payment date changes nothing.
  expect(Object.fromEntries((await charged.execute()).map(({ id, at }) => [id, at]))).toEqual({
    advance: day(3),
    'paid later': day(5),
    unpaid: day(5),
  });
});
