/*
 * Checks against a real test database which treatments a patient can still pay, how credit adds up
 * by currency, and that one patient's money can't pay another's treatment. One setup inserts
 * patients, treatments and payments before the tests, and they all query that same database, so a
 * row added there can change several expectations. Treatments have telling names as ids, which
 * makes each expected list show the rule that let a row in or kept it out. The credit test adds
 * its own rows for omar, whose payable list no other test reads.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Insertable } from 'kysely';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import { createBuildPayableTreatmentsQuery } from './createBuildPayableTreatmentsQuery';
import { getPatientBalanceByCurrency } from './patientBalance';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
/**
 * Shared by the setup and the tests, so that no two payments get the same id.
 */
let nextId = 0;

/**
 * Inserts a payment that was made, in dollars, by huda. `row` is spread last and replaces any of
 * these defaults, so `paid_at: null` makes the payment one that is only due.
 */
const pay = (row: Partial<Insertable<ClinicDatabase['transactions']>>) =>
  database.db
    .insertInto('transactions')
    .values({
      id: String(nextId++),
      organization_id: 'clinic',
      patient_profile_id: 'huda',
      kind: 'paid_by_patient_to_organization',
      currency: 'USD',
      paid_at: '2026-03-01T09:00:00.000Z',
      ...row,
    })
    .execute();

beforeAll(async () => {
  database = await openTestDatabase();
  const { db } = database;
  for (const [id, organization_id] of [
    ['huda', 'clinic'],
    ['omar', 'clinic'],
    ['samer', 'other clinic'],
  ] as const) {
    await db.insertInto('patient_profiles').values({ id, organization_id }).execute();
  }

  // Each treatment stands for one case: 100 − 99.996 leaves 0.004, too little to be listed, while
  // 100 − 99.99 leaves a cent, which is. 33.3 and 66.6 need not add up to exactly 99.9 in floating
  // point, and that difference must not look like a debt. The overpaid one stands at −30, and the
  // free one has no price at all.
  const treatments: [id: string, patient: string, currency: string | null, amount: number | null, paid: number[]][] = [
    ['open', 'huda', 'USD', 100, [30]],
    ['half a cent', 'huda', 'USD', 100, [99.996]],
    ['a cent', 'huda', 'USD', 100, [99.99]],
    ['three thirds', 'huda', 'USD', 99.9, [33.3, 66.6]],
    ['overpaid', 'huda', 'USD', 100, [130]],
    ['free', 'huda', 'USD', null, []],
    ['pounds', 'huda', 'SYP', 50, []],
    ['no currency', 'huda', null, 20, []],
    ['of another', 'omar', 'USD', 100, []],
    ['of another clinic', 'samer', 'USD', 100, []],
  ];
  for (const [index, [id, patient_profile_id, currency, amount, paid]] of treatments.entries()) {
    // Starting at 10 keeps the seconds at two digits, so the times sort as text in the order of
    // this list.
    const created_at = `2026-01-01T00:00:${10 + index}.000Z`;
    await db.insertInto('treatments').values({ id, patient_profile_id, currency, amount, created_at }).execute();
    for (const share of paid) await pay({ treatment_id: id, amount: share });
  }
  // Neither row may lower what is owed for `open`: the first isn't paid yet, the second is money
  // the clinic spent. It stays at 100 − 30 = 70.
  await pay({ treatment_id: 'open', amount: 10, kind: 'patient_credit_applied_to_treatment', paid_at: null });
  await pay({ treatment_id: 'open', amount: 10, kind: 'paid_by_organization_as_expense' });
  await db
    .insertInto('treatment_tooth_associations')
    .values({ id: 'tooth', treatment_id: 'open', tooth_id: 'Tooth16' })
    .execute();
});
afterAll(() => database.powersync.close());

type Given = Parameters<typeof createBuildPayableTreatmentsQuery>;

/**
 * Maps ids to what is left. An object keeps the query's order only while its keys don't look like
 * whole numbers, so a treatment with the id "1" would spoil the tests of order.
 */
const payable = async (...given: Given) => {
  const rows = await createBuildPayableTreatmentsQuery(...given)(database.db, 'sqlite3', dbHelpers).execute();
  return Object.fromEntries(rows.map(({ id, remaining_amount }) => [id, remaining_amount]));
};

it('lists what a patient has still to pay', async () => {
  const all = await payable('clinic', null, 'huda');
  // Newest first. The cent is compared loosely because 100 − 99.99 isn't exactly 0.01 in floating
  // point.
  expect(Object.entries(all)).toEqual([
    ['no currency', 20],
    ['pounds', 50],
    ['a cent', expect.closeTo(0.01)],
    ['open', 70],
  ]);
});

// The arguments are clinic, currency, patient, a treatment to list in any case, sorting and
// preferred currency. With dollars preferred, 0.01 and 70 come before the 20 without a currency
// and the 50 pounds.
it.each<[string, Given, string[]]>([
  ['in one currency', ['clinic', 'USD', 'huda'], ['a cent', 'open']],
  [
    'the least first, those in dollars before all others',
    ['clinic', null, 'huda', null, 'remaining_amount', 'USD'],
    ['a cent', 'open', 'no currency', 'pounds'],
  ],
  ['with one that is paid', ['clinic', 'USD', 'huda', 'half a cent'], ['a cent', 'half a cent', 'open']],
  ['none of another clinic', ['clinic', null, 'samer'], []],
  ['none without a patient', ['clinic', null, null], []],
])('lists the treatments that are still to be paid: %s', async (_how, given, ids) => {
  expect(Object.keys(await payable(...given))).toEqual(ids);
});

it('leaves out the bills that a member may not read', async () => {
  const hidden = { own: true, others: false };
  // The treatments above are stored without an assigned member, so none counts as the doctor's own
  // and the list is empty.
  const viewer = { bills: { memberId: 'doctor', ...hidden }, prices: hidden, toothNumbering: 'iso_3950' } as const;
  expect(await payable('clinic', null, 'huda', null, undefined, null, viewer)).toEqual({});
});

it('gives a treatment’s teeth', async () => {
  const query = createBuildPayableTreatmentsQuery('clinic', null, 'huda')(database.db, 'sqlite3', dbHelpers);
  const row = await query.where('id', '=', 'open').executeTakeFirst();
  expect(row).toMatchObject({ key: 'open', tooth_ids_array: '["Tooth16"]' });
});

it('adds up a patient’s credit by currency', async () => {
  const credit = (row: Parameters<typeof pay>[0]) => pay({ patient_profile_id: 'omar', ...row });
  await credit({ kind: 'paid_by_patient_as_credit', amount: 100 });
  await credit({ kind: 'paid_by_patient_as_credit', amount: 5, paid_at: null });
  await credit({ kind: 'patient_credit_applied_to_treatment', amount: 30 });
  await credit({ kind: 'paid_by_patient_as_credit', currency: 'EUR', amount: 40 });
  // Takes 44 dollars off a treatment but is funded in euros, so it must leave the dollar credit at
  // 100 − 30 = 70.
  const applied = { id: 'applied', amount: 44, preferred_display_currency: 'EUR' };
  await credit({ kind: 'patient_credit_applied_to_treatment', ...applied });
  // Two amounts for the same payment and currency: only the one updated last counts, which gives
  // 40 − 40 = 0 euros. Counting the first would give −1, counting both −41.
  for (const [amount, updated_at] of [
    [41, '2026-03-01'],
    [40, '2026-03-02'],
  ] as const) {
    await database.db
      .insertInto('transaction_other_currency_amounts')
      .values({ id: String(amount), transaction_id: 'applied', currency: 'EUR', amount, updated_at })
      .execute();
  }

  expect(await getPatientBalanceByCurrency(database.db, { patientProfileId: 'omar' })).toEqual({ USD: 70, EUR: 0 });
});

it.each([
  ['their own', ['open', 'pounds'], true],
  ['one that is not on the device', ['open', 'unknown'], true],
  ['none', [], true],
  ['another’s', ['open', 'of another'], false],
])('lets a patient’s money pay for no treatment of another patient: %s', async (_whose, ids, isFine) => {
  // An id that the database doesn't know passes, since nothing shows that it belongs to someone
  // else; one foreign treatment among the patient's own is enough to refuse.
  const asserted = assertTreatmentsOfPatient(database.db, 'huda', ids);
  await (isFine ? expect(asserted).resolves.toBeUndefined() : expect(asserted).rejects.toThrow('تخصّ مريضًا آخر'));
});
