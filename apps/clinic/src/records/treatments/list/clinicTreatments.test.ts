/*
 * Runs the clinic-wide treatments query against a real test database and checks its filters,
 * sorts, search, price permissions, separation of clinics and query plan. One set of rows is
 * inserted before all tests and only read afterwards, so the tests do not depend on each other's
 * order. Treatments have one-letter ids, which lets a whole result be compared as a short string
 * such as "abcde". Treatments a to e belong to the clinic under test, w and x to another one.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import { countRows } from '#/library/lists/paging/countRows';
import { openTestDatabase } from '#test/openTestDatabase';
import { decodeClinicTreatmentRow } from './clinicTreatmentRow';
import { createBuildClinicTreatmentsQuery } from './createBuildClinicTreatmentsQuery';
import type { TreatmentViewer } from './treatmentRows';
import { TREATMENT_SORT_KEYS, type TreatmentSortKey } from './treatmentSorts';
import { EMPTY_TREATMENTS_FILTERS, type TreatmentsFilters } from './treatmentsFilters';

const ALL = { own: true, others: true };
/**
 * The viewer's member id is also the id of a row in user_organization_associations, so treatments
 * assigned to rana count as the viewer's own.
 */
const OWNER: TreatmentViewer = { bills: { memberId: 'rana', ...ALL }, prices: ALL, toothNumbering: 'iso_3950' };

/** Local midnight of a day of March 2024, and times on it. */
const day = (date: number, hour = 0) => new Date(2024, 2, date, hour).toISOString();

/**
 * Assigned in beforeAll, so it can only be used inside tests and hooks, not while the tests are
 * being declared.
 */
let database: Awaited<ReturnType<typeof openTestDatabase>>;

type Options = { sort?: TreatmentSortKey; searchText?: string; viewer?: TreatmentViewer; organizationId?: string };

/**
 * Starts from the empty filters, so that a test names only what it changes. The default sort is
 * the order of adding, which makes expected strings alphabetical.
 */
const build = (
  filters: Partial<TreatmentsFilters> = {},
  { sort = 'oldestAdded', searchText = '', viewer = OWNER, organizationId = 'clinic' }: Options = {},
) =>
  createBuildClinicTreatmentsQuery({
    filters: { ...EMPTY_TREATMENTS_FILTERS, ...filters },
    sort,
    searchText,
    organizationId,
    country: 'SY',
    viewer,
  })(database.db, 'sqlite3', dbHelpers);
/**
 * Passes the rows through the decoder, so the expectations are about decoded rows, with tooth_ids
 * as an array for example.
 */
const list = async (...asked: Parameters<typeof build>) =>
  (await build(...asked).execute()).map(decodeClinicTreatmentRow);
const idsOf = async (...asked: Parameters<typeof build>) => (await list(...asked)).map(({ id }) => id);

/** The treatments are named by letters in the order in which they were added. */
beforeAll(async () => {
  // The indexes and the full-text search are set up before the rows are inserted.
  database = await openTestDatabase();
  await createListIndexes(database.powersync);
  await configureFts(database);
  // Gives each row an id made of its table and position, such as "transactions-0". A row's own id
  // is spread later and wins.
  const add = <Table extends keyof ClinicDatabase>(table: Table, rows: Partial<ClinicDatabase[Table]>[]) =>
    database.db
      .insertInto(table)
      .values(rows.map((row, index) => ({ id: `${table}-${index}`, ...row })) as never)
      .execute();
  // The patient "elsewhere" has exactly the name of "layan" but belongs to the other clinic, so a
  // leak between clinics would show up in a search by name. The patient "similar" has a longer
  // last name, for the test of whole names.
  await add('patient_profiles', [
    { id: 'layan', organization_id: 'clinic', first_name: 'ليان', last_name: 'الأحمد' },
    { id: 'abdullah', organization_id: 'clinic', first_name: 'عبدالله', last_name: 'درويش', archived_at: day(9) },
    { id: 'elsewhere', organization_id: 'other', first_name: 'ليان', last_name: 'الأحمد' },
    { id: 'similar', organization_id: 'other', first_name: 'ليان', last_name: 'الأحمد الحلبي' },
  ] as never);
  // Stored in international form, while a search below types it as "0944 123".
  await add('patient_phone_numbers', [{ patient_profile_id: 'layan', value: '+963944123456' }]);
  await add('user_organization_associations', [
    { id: 'rana', user_id: 'u1', organization_id: 'clinic' },
    { id: 'samer', user_id: 'u2', organization_id: 'clinic' },
  ] as never);
  await add('user_profiles', [
    { user_id: 'u1', first_name: 'رنا', last_name: 'الحلبي' },
    { user_id: 'u2', first_name: 'سامر', last_name: 'عيد' },
  ]);
  await add('treatment_types', [
    { id: 'crown', name: 'Crown' },
    { id: 'filling', name: 'Filling' },
  ] as never);
  // Both clinics rename the same service. A search in the first clinic has to find its own name
  // for it and nothing by the other clinic's name.
  await add('treatment_type_organization_customizations', [
    { treatment_type_id: 'crown', organization_id: 'clinic', name: 'تاج زيركون' },
    { treatment_type_id: 'crown', organization_id: 'other', name: 'جسر' },
  ]);
  const treatment = {
    patient_profile_id: 'layan',
    treatment_type_id: 'filling',
    assigned_organization_member_id: 'rana',
    amount: 100,
    currency: 'USD',
  };
  // The dates set the statuses: b and e have no start and are upcoming, while a, c and d have
  // started. The updated_at of a and c is later than their created_at, so sorting by update
  // differs from sorting by creation. Treatment w is added a day before x, which matters for the
  // test of whole names.
  await add('treatments', [
    { ...treatment, id: 'a', created_at: day(1), updated_at: day(9), starts_at: day(3, 14), notes: 'ألم عند المضغ' },
    { ...treatment, id: 'b', created_at: day(2), updated_at: day(2), treatment_type_id: 'crown' },
    { ...treatment, id: 'c', created_at: day(3), updated_at: day(8), starts_at: day(2), ends_at: day(2, 1) },
    {
      ...treatment,
      id: 'd',
      created_at: day(4),
      updated_at: day(4),
      starts_at: day(5),
      ends_at: day(6),
      patient_profile_id: 'abdullah',
      assigned_organization_member_id: 'samer',
    },
    { ...treatment, id: 'e', created_at: day(5), updated_at: day(5), assigned_organization_member_id: null },
    { ...treatment, id: 'w', created_at: day(5), updated_at: day(5), patient_profile_id: 'similar' },
    { ...treatment, id: 'x', created_at: day(6), updated_at: day(6), patient_profile_id: 'elsewhere' },
  ] as never);
  // A note in its own table, unlike the notes column of a; the search has to find both.
  await add('treatment_notes', [{ treatment_id: 'b', body: 'حسّاسية من اللاتكس' }]);
  await add('treatment_tooth_associations', [
    { treatment_id: 'a', tooth_id: 'Tooth36' },
    { treatment_id: 'd', tooth_id: 'Tooth11' },
    { treatment_id: 'x', tooth_id: 'Tooth36' },
  ]);
  await add('treatment_labels', [{ id: 'urgent', organization_id: 'clinic', label: 'استعجال' }] as never);
  await add('treatment_label_associations', [{ treatment_id: 'c', treatment_label_id: 'urgent' }]);
  await add('patient_profile_label_associations', [
    { patient_profile_id: 'abdullah', patient_profile_label_id: 'diabetic' },
  ]);
  // Pays 60 of the 100 that a costs, which leaves the remaining amount of 40 expected below.
  await add('transactions', [
    { treatment_id: 'a', amount: 60, currency: 'USD', kind: 'paid_by_patient_to_organization', paid_at: day(4) },
  ]);
});
afterAll(() => database.powersync.close());

describe('the clinic’s treatments', () => {
  // Empty lists filter nothing, just like absent ones. Values within a filter are alternatives,
  // while different filters must all match: Tooth36 is on a and samer treats d, so both together
  // find nothing. Treatment a starts at 14:00 on the third, so it is found only if the end date
  // covers that whole day.
  it.each<[Partial<TreatmentsFilters>, string]>([
    [{}, 'abcde'],
    [{ patientProfileIds: [], treatmentStatuses: [] }, 'abcde'],
    [{ patientProfileIds: ['abdullah', 'elsewhere'] }, 'd'],
    [{ assignedDoctorIds: ['samer'] }, 'd'],
    [{ assignedDoctorIds: ['samer', null] }, 'de'],
    [{ treatmentTypeIds: ['crown'] }, 'b'],
    [{ involvedTeeth: ['Tooth36', 'Tooth11'] }, 'ad'],
    [{ treatmentLabelIds: ['urgent', 'child'] }, 'c'],
    [{ patientLabelIds: ['diabetic'] }, 'd'],
    [{ treatmentStatuses: ['upcoming'] }, 'be'],
    [{ treatmentStatuses: ['ongoing', 'done'] }, 'acd'],
    // The last day is included.
    [{ startDate: day(3), endDate: day(3) }, 'a'],
    [{ startDate: day(3) }, 'ad'],
    [{ endDate: day(3) }, 'ac'],
    [{ involvedTeeth: ['Tooth36'], assignedDoctorIds: ['samer'] }, ''],
  ])('filtered by %j are %j', async (filters, expected) => {
    expect((await idsOf(filters)).join('')).toBe(expected);
    // Each letter stands for one treatment, so the length of the expected string is also the
    // expected count.
    expect(await countRows(database, build(filters))).toBe(expected.length);
  });

  // Starts run c, a, d. Among the treatments without one, the date of adding decides: e before b
  // when the newest come first, b before e when the oldest do.
  it.each<[TreatmentSortKey, string]>([
    ['recentlyAdded', 'edcba'],
    ['oldestAdded', 'abcde'],
    // Treatments without a start come last.
    ['recentlyStarted', 'daceb'],
    ['oldestStarted', 'cadbe'],
    ['recentlyUpdated', 'acedb'],
  ])('sorted by %s are %j, also in pages', async (sort, expected) => {
    expect((await idsOf({}, { sort })).join('')).toBe(expected);
    // Skips one row and takes two, so "abcde" has to give "bc".
    const page = await build({}, { sort }).limit(2).offset(1).execute();
    expect(page.map(({ id }) => id).join('')).toBe(expected.slice(1, 3));
  });

  // Each typed word has to match, though different words may match different things: a patient and
  // a tooth, or a patient, a doctor and a service. Text with nothing to search for, such as the
  // last one, leaves the list whole.
  it.each([
    ['ليان', 'abce'],
    ['الاحمد ليان', 'abce'],
    ['عبد الله', 'd'],
    ['0944 123', 'abce'],
    ['زيركون', 'b'],
    ['جسر', ''],
    ['سامر', 'd'],
    ['استعجال', 'c'],
    ['ضغ', ''],
    ['مضغ', 'a'],
    ['المضغ', 'a'],
    ['احمد ليان', 'abce'],
    ['ليان 0944', 'abce'],
    ['حساسيه', 'b'],
    ['٣٦', 'a'],
    ['ليان 36', 'a'],
    ['ليان رنا زيركون', 'b'],
    ['ليان سامر', ''],
    // All phone numbers start like this.
    ['96', ''],
    ['"(*', 'abcde'],
  ])('found by %j are %j', async (searchText, expected) => {
    expect((await idsOf({}, { searchText })).join('')).toBe(expected);
  });

  it('have their patient’s name, and a price only with the permission', async () => {
    // Treatment x in the other clinic has the same tooth, but only a is expected here.
    const [a] = await list({ involvedTeeth: ['Tooth36'] });
    expect(a).toMatchObject({
      patient_first_name: 'ليان',
      patient_last_name: 'الأحمد',
      patient_archived_at: null,
      treatment_type_name: 'Filling',
      amount: 100,
      remaining_amount: 40,
      tooth_ids: ['Tooth36'],
    });
    // The viewer is rana and may see only the prices of her own treatments. Treatment d is
    // samer's, so its amounts come back as null.
    const viewer = { ...OWNER, prices: { own: true, others: false } };
    const [d] = await list({ assignedDoctorIds: ['samer'] }, { viewer });
    expect(d).toMatchObject({ patient_archived_at: day(9), amount: null, currency: null, remaining_amount: null });
  });

  it('of another clinic are listed only there', async () => {
    expect(await idsOf({}, { organizationId: 'other' })).toEqual(['w', 'x']);
  });

  // By date of adding, w would precede x. The typed words are the whole name of the patient of x
  // but only a part of the other's, which reverses the order.
  it('come first if their patient’s whole name was typed', async () => {
    expect(await idsOf({}, { organizationId: 'other', searchText: 'ليان احمد' })).toEqual(['x', 'w']);
  });

  it.each(TREATMENT_SORT_KEYS)('are found by an index, sorted by %s', async (sort) => {
    // Sets one value for each of these filters at once, to check that no combination with a sort
    // changes the plan.
    const everything: Partial<TreatmentsFilters> = {
      assignedDoctorIds: ['rana', null],
      treatmentTypeIds: ['crown'],
      involvedTeeth: ['Tooth36'],
      treatmentLabelIds: ['urgent'],
      patientLabelIds: ['diabetic'],
      treatmentStatuses: ['ongoing'],
      startDate: day(1),
      endDate: day(9),
    };
    for (const [filters, searchText] of [
      [{}, ''],
      [everything, ''],
      [{}, 'ليان 36'],
    ] as const) {
      const { sql, parameters } = build(filters, { sort, searchText }).limit(70).compile();
      const plan = await database.powersync.getAll<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, [...parameters]);
      const details = plan.map(({ detail }) => detail);
      // The plan has to walk the treatments through the covering index, whichever sort, filters or
      // search are used.
      expect(details).toContain('SCAN ps_data__treatments USING COVERING INDEX treatment_order');
    }
  });
});
