/*
 * Runs the patient list query on a real test database and compares the rows or their ids with what
 * is expected. Before each test, the clock is fixed and a new database is opened; afterwards both
 * are undone. The `add...` helpers insert rows with defaults that a test overrides, and `list`
 * builds, runs and decodes the query. Patients are returned in the order in which they were added
 * unless a test sets creation times or picks another sort, so the order of the inserts matters to
 * the expected lists.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildQuery, PATIENT_LIST_TABLES, type ReadableBills } from './createBuildQuery';
import { decodePatientRow } from './decodePatientRow';
import type { PatientFilters } from './patientFilters';
import type { PatientSortKey } from './patientSorts';

const CLINIC = 'clinic';
/**
 * Counted as `getDay` does. On a Tuesday (2), the week began (2 - 6 + 7) % 7 = 3 days ago.
 */
const SATURDAY = 6;
const ALL_BILLS: ReadableBills = { memberId: 'me', own: true, others: true };
/**
 * In the past by the fixed clock, so a treatment that ends then is finished and a payment made
 * then counts as paid.
 */
const YESTERDAY = '2026-03-09T09:00:00.000Z';

type Row = Record<string, string | number | null>;
let system: Awaited<ReturnType<typeof openTestDatabase>>;
/**
 * Shared by all inserts of a test: it numbers the generated ids and spaces the creation times of
 * patients.
 */
let rowCount = 0;

// Only `Date` is faked, so timers that asynchronous database work may wait for still run.
beforeEach(async () => {
  // A Tuesday: the week goes from the 7th to the 13th.
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 12), toFake: ['Date'] });
  system = await openTestDatabase();
  rowCount = 0;
});
afterEach(async () => {
  vi.useRealTimers();
  await system.powersync.close();
});

/**
 * An `id` in `values` replaces the generated one, because it is spread later. Table and column
 * names become part of the SQL text, while the values are bound as parameters.
 */
const add = async (table: string, values: Row) => {
  rowCount += 1;
  const row = { id: `${table}-${String(rowCount).padStart(3, '0')}`, ...values };
  const names = Object.keys(row);
  await system.powersync.execute(
    `INSERT INTO ${table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
    Object.values(row),
  );
  return row.id;
};

/** Each patient is created a minute after the previous row. */
const addPatient = (id: string, values: Row = {}) => {
  // Read before `add` raises the count, so a first row gets 00:00 and the next patient a later
  // minute, even if rows of other tables come between them. Minutes above 59 carry over into
  // hours.
  const at = new Date(Date.UTC(2026, 0, 1, 0, rowCount)).toISOString();
  return add('patient_profiles', { id, organization_id: CLINIC, created_at: at, updated_at: at, ...values });
};
/**
 * By default a treatment is finished and costs nothing, so it affects neither the debts nor the
 * filter for unfinished treatments.
 */
const addTreatment = (patient: string, values: Row = {}) =>
  add('treatments', { patient_profile_id: patient, amount: 0, currency: 'USD', ends_at: YESTERDAY, ...values });
const addAppointment = (patient: string, startsAt: Date, values: Row = {}) =>
  add('patient_appointments', { patient_profile_id: patient, starts_at: startsAt.toISOString(), ...values });
/**
 * The defaults make a payment that counts towards a treatment; the caller adds the amount and,
 * where needed, the treatment.
 */
const addPayment = (patient: string, values: Row) =>
  add('transactions', {
    organization_id: CLINIC,
    patient_profile_id: patient,
    kind: 'paid_by_patient_to_organization',
    currency: 'USD',
    paid_at: YESTERDAY,
    ...values,
  });

/**
 * The query reads the clock when it is built here, so the fixed date must already be set.
 */
const list = async (filters: PatientFilters, sort: PatientSortKey = 'oldestAdded', bills = ALL_BILLS) => {
  const rows = await createBuildQuery(
    filters,
    CLINIC,
    sort,
    SATURDAY,
    'USD',
    bills,
  )(system.db, 'sqlite3', dbHelpers).execute();
  return rows.map(decodePatientRow);
};
const idsOf = async (...query: Parameters<typeof list>) => (await list(...query)).map(({ id }) => id);
/**
 * Local time, like the periods of the query, so the tests hold in whatever time zone they run.
 */
const march = (day: number, hour = 9, minute = 0) => new Date(2026, 2, day, hour, minute);

it('returns all that a row shows, with each label and phone number once', async () => {
  await addPatient('rana', { first_name: 'رنا', gender: 'f' });
  await add('patient_phone_numbers', { patient_profile_id: 'rana', value: '+2', order_key: 'a1' });
  // 'Zz' comes before 'a1' by character code (90 before 97), so +1 is first. An order that ignores
  // case would put +2 first. The second +1, at 'a2', must be dropped.
  await add('patient_phone_numbers', { patient_profile_id: 'rana', value: '+1', order_key: 'Zz' });
  await add('patient_phone_numbers', { patient_profile_id: 'rana', value: '+1', order_key: 'a2' });
  await add('patient_profile_labels', { id: 'label', label: 'تقويم', hex_color: '#112233' });
  // Two associations with one label, as when two colleagues both set it, must give one label in
  // the row.
  for (const _colleague of ['huda', 'omar']) {
    await add('patient_profile_label_associations', { patient_profile_id: 'rana', patient_profile_label_id: 'label' });
  }
  await addPatient('sami');
  expect(await list({ clear: true })).toMatchObject([
    {
      key: 'rana',
      first_name: 'رنا',
      phone_numbers: ['+1', '+2'],
      labels: [{ id: 'label', label: 'تقويم', hex_color: '#112233', created_by_system_for_purpose: null }],
      label_ids: ['label'],
      credit_balances_json: '[]',
    },
    { key: 'sami', phone_numbers: [], labels: [], label_ids: [] },
  ]);
});

it('lists only the clinic’s own patients, and archived ones separately', async () => {
  await addPatient('here');
  await addPatient('elsewhere', { organization_id: 'another' });
  await addPatient('archived', { archived_at: YESTERDAY });
  expect(await idsOf({ clear: true })).toEqual(['here']);
  expect(await idsOf({ archived: true })).toEqual(['archived']);
});

describe('filters by treatments and appointments', () => {
  it('finds patients without unfinished treatments', async () => {
    for (const id of ['untreated', 'finished', 'open', 'later', 'both']) await addPatient(id);
    await addTreatment('finished');
    await addTreatment('open', { ends_at: null });
    await addTreatment('later', { ends_at: '2026-04-01T00:00:00.000Z' });
    // One finished treatment is not enough: the open one added next keeps this patient out. A
    // patient without treatments passes, because nothing unfinished exists.
    await addTreatment('both');
    await addTreatment('both', { ends_at: null });
    expect(await idsOf({ treatmentCompleted: true })).toEqual(['untreated', 'finished']);
  });

  it('finds appointments by local days, ordered by their start', async () => {
    // The times lie on both sides of each border. This week runs from the 7th at 00:00 up to, but
    // not including, the 14th at 00:00, which already belongs to next week; the 21st at 00:00 is
    // past that one.
    const appointments: [string, Date][] = [
      ['night before', march(9, 23, 59)],
      ['tonight', march(10, 23, 59)],
      ['midnight', march(10, 0)],
      ['saturday', march(7, 0)],
      ['friday before', march(6, 23, 59)],
      ['next saturday', march(14, 0)],
      ['in two weeks', march(21, 0)],
    ];
    for (const [id, start] of appointments) {
      await addPatient(id);
      // The status plays no part in the filter, so a canceled appointment still counts. The second
      // one, on the 25th, is outside all tested periods and must not bring a patient in.
      await addAppointment(id, start, { status: 'canceled' });
      await addAppointment(id, march(25));
    }
    const byStart = (filters: PatientFilters) => idsOf(filters, 'earliestAppointment');
    expect(await byStart({ today: true })).toEqual(['midnight', 'tonight']);
    expect(await byStart({ thisWeek: true })).toEqual(['saturday', 'night before', 'midnight', 'tonight']);
    expect(await byStart({ nextWeek: true })).toEqual(['next saturday']);
  });

  // Either link is enough: one patient has only a treatment with the doctor, the other only an
  // appointment.
  it('finds a member’s patients by treatments and by appointments', async () => {
    for (const id of ['treated', 'seen', 'other']) await addPatient(id);
    await addTreatment('treated', { assigned_organization_member_id: 'doctor' });
    await addAppointment('seen', march(1), { assigned_organization_member_id: 'doctor' });
    await addAppointment('other', march(1), { assigned_organization_member_id: 'colleague' });
    expect(await idsOf({ assignedToMemberIds: ['doctor'] })).toEqual(['treated', 'seen']);
  });
});

it('finds patients with any of the labels, each patient once', async () => {
  for (const id of ['both', 'one', 'none']) await addPatient(id);
  // 'both' matches twice. The filter tests membership in a subquery instead of joining, so the
  // patient isn't repeated.
  for (const [patient, label] of [
    ['both', 'a'],
    ['both', 'b'],
    ['one', 'b'],
    ['none', 'c'],
  ] as const) {
    await add('patient_profile_label_associations', { patient_profile_id: patient, patient_profile_label_id: label });
  }
  expect(await idsOf({ labelIds: ['a', 'b'] })).toEqual(['both', 'one']);
});

// For ages 18 to 18 on 10 March 2026, a birth date must be later than 2007-03-10 and no later than
// 2008-03-10. So 2008-03-10 passes, and 2008-03-11 fails by one day.
it.each<[PatientFilters, string[]]>([
  [{ ageBands: ['teens'] }, ['17 until tomorrow', '13 today']],
  [{ ageBands: ['children', 'seniors'] }, ['12 until tomorrow', '65 today']],
  [{ ageBands: ['seniors'], unsetDob: true }, ['unknown', '65 today', 'impossible']],
  [{ unsetDob: true }, ['unknown', 'impossible']],
  [{ ageRange: { min: 18, max: 18 } }, ['18 today']],
  [{ ageRange: { min: 18, max: 18, includeUnsetDob: true } }, ['unknown', '18 today', 'impossible']],
  [{ gender: ['unset'] }, ['unknown']],
  [{ gender: ['m', 'unset'] }, ['unknown', '18 today', '65 today']],
])('filters by age and gender: %j', async (filters, expected) => {
  await addPatient('unknown');
  await addPatient('18 today', { date_of_birth: '2008-03-10', gender: 'm' });
  await addPatient('17 until tomorrow', { date_of_birth: '2008-03-11', gender: 'f' });
  await addPatient('13 today', { date_of_birth: '2013-03-10', gender: 'f' });
  await addPatient('12 until tomorrow', { date_of_birth: '2013-03-11', gender: 'f' });
  await addPatient('65 today', { date_of_birth: '1961-03-10', gender: 'm' });
  // By text alone, this date would make the patient a senior. SQLite's `date` doesn't give it back
  // unchanged, so it counts as unknown and appears only where unknown dates are asked for.
  await addPatient('impossible', { date_of_birth: '1950-02-31', gender: 'f' });
  expect(await idsOf(filters)).toEqual(expected);
});

describe('filters by money', () => {
  // For a missing row, `JSON.parse` throws, so the test can't mistake it for a patient without
  // credit.
  const balancesOf = (row: { credit_balances_json: string } | undefined) => JSON.parse(row?.credit_balances_json ?? '');

  it('lists patients with debts, the largest in the default currency first', async () => {
    for (const id of ['little', 'foreign', 'much', 'paid', 'cents', 'almost']) await addPatient(id);
    const owe = async (patient: string, amount: number, paid: number[], currency = 'USD') => {
      const treatment = await addTreatment(patient, { amount, currency });
      for (const part of paid) await addPayment(patient, { treatment_id: treatment, amount: part });
    };
    // 500 - 200 leaves 300 USD. The treatment in SYP is fully paid, so that currency must be
    // absent from the remaining amounts.
    await owe('little', 500, [200]);
    await owe('little', 100, [100], 'SYP');
    await owe('foreign', 1000, [], 'SYP');
    await owe('much', 400, []);
    // Overpaid by 10 SYP. This neither shows as a debt nor lowers the 400 USD, because currencies
    // are summed separately.
    await owe('much', 50, [60], 'SYP');
    // The parts add up to the price, but binary fractions may leave a tiny remainder, which must
    // not count as debt.
    await owe('paid', 99.9, [33.3, 66.6]);
    // The 0.004 left here is below the least amount that counts, while the 0.01 of the next
    // patient is enough.
    await owe('cents', 100, [99.996]);
    await owe('almost', 100, [99.99]);
    // Neither an unpaid (planned) payment nor one of another kind pays for a treatment.
    const treatment = await addTreatment('little', { amount: 0 });
    // If one of these two counted, the treatment would stand at -50 and the debt would fall from
    // 300 to 250 USD.
    await addPayment('little', { treatment_id: treatment, amount: 50, paid_at: null });
    await addPayment('little', { treatment_id: treatment, amount: 50, kind: 'paid_by_organization_as_expense' });

    const owing = await list({ overdue: true }, 'largestOutstanding');
    // 'foreign' owes 1000, but not in USD, so its primary amount is -1 and it comes after the 0.01
    // USD of 'almost'.
    expect(owing.map(({ id }) => id)).toEqual(['much', 'little', 'almost', 'foreign']);
    expect(JSON.parse(owing[1]?.remaining_amounts_json ?? '')).toEqual([{ currency: 'USD', amount: 300 }]);
  });

  it.each<[string, Partial<ReadableBills>, string[]]>([
    ['all', {}, ['mine', 'colleague', 'nobody']],
    ['only their own', { others: false }, ['mine']],
    ['only those of others', { own: false }, ['colleague', 'nobody']],
  ])('ignores treatments whose payments the member may not read: can read %s', async (_, bills, expected) => {
    for (const id of ['mine', 'colleague', 'nobody']) {
      await addPatient(id);
      // A treatment without a member falls under those of others: in SQL, comparing null with 'me'
      // isn't true, so the `else` branch applies.
      const doctor = { mine: 'me', colleague: 'colleague' }[id] ?? null;
      await addTreatment(id, { amount: 100, assigned_organization_member_id: doctor });
    }
    expect(await idsOf({ overdue: true }, 'oldestAdded', { ...ALL_BILLS, ...bills })).toEqual(expected);
  });

  it('calculates a patient’s credit, reduced in the currency in which it was applied', async () => {
    const credit = { kind: 'paid_by_patient_as_credit' };
    const applied = { kind: 'patient_credit_applied_to_treatment' };
    for (const id of ['holds', 'used up', 'dust', 'too much']) await addPatient(id);
    await addPayment('holds', { ...credit, amount: 100 });
    // Applied as 30 SYP, but taken from the credit in USD. The amount of 20 USD added below is
    // what must be subtracted: 100 - 20 = 80.
    const converted = await addPayment('holds', {
      ...applied,
      amount: 30,
      currency: 'SYP',
      preferred_display_currency: 'USD',
    });
    await add('transaction_other_currency_amounts', { transaction_id: converted, currency: 'USD', amount: 20 });
    await addPayment('used up', { ...credit, amount: 100 });
    await addPayment('used up', { ...applied, amount: 100 });
    // 0.3 - 0.1 - 0.2 may not be exactly zero in floating point, so amounts close to zero are
    // dropped on either side of it.
    await addPayment('dust', { ...credit, amount: 0.3 });
    await addPayment('dust', { ...applied, amount: 0.1 });
    await addPayment('dust', { ...applied, amount: 0.2 });
    // Nothing was deposited, so the balance is negative. The row still shows it, but the filter by
    // balance leaves the patient out.
    await addPayment('too much', { ...applied, amount: 30, preferred_display_currency: 'SYP' });

    const [holds, usedUp, dust, tooMuch] = await list({ clear: true });
    expect(balancesOf(holds)).toEqual([{ currency: 'USD', amount: 80 }]);
    expect([balancesOf(usedUp), balancesOf(dust)]).toEqual([[], []]);
    expect(balancesOf(tooMuch)).toEqual([{ currency: 'SYP', amount: -30 }]);
    expect(await idsOf({ hasBalance: true })).toEqual(['holds']);
  });
});

// Only treatments that have already ended count for the sorts by end: 'first' ends in May, so it
// has no value and comes last both ways. 'third' counts with its latest past end, in February
// 2026. Without a period, the sort by appointment falls back to the most recently updated.
it.each<[PatientSortKey, string[]]>([
  ['recentlyUpdated', ['first', 'third', 'second']],
  ['recentlyAdded', ['third', 'second', 'first']],
  ['oldestAdded', ['first', 'second', 'third']],
  ['oldestTreatmentEnd', ['second', 'third', 'first']],
  ['newestTreatmentEnd', ['third', 'second', 'first']],
  ['earliestAppointment', ['first', 'third', 'second']],
])('sorts by %s', async (sort, expected) => {
  await addPatient('first', { updated_at: '2026-03-01T00:00:00.000Z' });
  await addPatient('second');
  await addPatient('third');
  await addTreatment('first', { ends_at: '2026-05-01T00:00:00.000Z' });
  await addTreatment('second', { ends_at: '2026-01-05T00:00:00.000Z' });
  await addTreatment('third', { ends_at: '2025-01-05T00:00:00.000Z' });
  await addTreatment('third', { ends_at: '2026-02-05T00:00:00.000Z' });
  expect(await idsOf({ clear: true }, sort)).toEqual(expected);
});

it('keeps the order of patients created at the same moment when one of them is edited', async () => {
  for (const id of ['a', 'b', 'c']) await addPatient(id, { created_at: YESTERDAY });
  const before = await idsOf({ clear: true }, 'oldestAdded');
  // This is how the sync client stores a row that the server sends back.
  const table = 'ps_data__patient_profiles';
  // `REPLACE` deletes the row and inserts it again, so it may move in storage. With equal creation
  // times, the id as last sort term is what keeps 'a' in its place.
  await system.powersync.execute(`REPLACE INTO ${table} (id, data) SELECT id, data FROM ${table} WHERE id = 'a'`);
  expect(await idsOf({ clear: true }, 'oldestAdded')).toEqual(before);
});

it('reads exactly the tables that the list watches', async () => {
  // Together with the sort, these filters bring in the optional subqueries on treatments,
  // payments, credit, appointments and labels, so that no table is missed because its filter is
  // off.
  const filters = { overdue: true, hasBalance: true, today: true, labelIds: ['a'], assignedToMemberIds: ['b'] };
  const query = createBuildQuery(
    filters,
    CLINIC,
    'newestTreatmentEnd',
    SATURDAY,
    'USD',
    ALL_BILLS,
  )(system.db, 'sqlite3', dbHelpers);
  const { sql, parameters } = query.compile();
  // Finds the tables from the SQL without comparing any rows, so the test needs no data.
  const read = await system.powersync.resolveTables(sql, [...parameters]);
  const watched = await system.powersync.resolveTables(`SELECT 1 FROM ${PATIENT_LIST_TABLES.join(', ')}`);
  expect(new Set(read)).toEqual(new Set(watched));
  // Sets hide duplicates, and a listed name that resolves to no table would go unnoticed;
  // comparing the lengths catches both.
  expect(watched).toHaveLength(PATIENT_LIST_TABLES.length);
});
