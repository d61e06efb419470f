/*
 * Runs the treatment queries against a real test database that is opened anew for each test. The
 * setup adds one patient, one doctor and one service; the tests add treatments, payments and names
 * through `add`, `addTreatment` and `pay`. `list` and `idsOf` then build, execute and decode the
 * patient's list, while the other queries are called directly. Foreign rows, such as those of
 * another patient or clinic, are added to prove that they stay out.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { beforeEach, describe, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildPatientTreatmentFacetsQuery } from '../filters/createBuildPatientTreatmentFacetsQuery';
import { createBuildTreatmentsListQuery } from '../pickers/createBuildTreatmentsListQuery';
import { createBuildPatientTreatmentsForQuickPaymentQuery } from './createBuildPatientTreatmentsForQuickPaymentQuery';
import { createBuildPatientTreatmentsQuery } from './createBuildPatientTreatmentsQuery';
import { createBuildTreatmentForLayoutQuery } from './createBuildTreatmentForLayoutQuery';
import { decodeTreatmentRow } from './patientTreatmentRow';
import { EMPTY_PATIENT_TREATMENTS_FILTERS, type PatientTreatmentsFilters } from './patientTreatmentsFilters';
import type { TreatmentViewer } from './treatmentRows';

/**
 * Rights to the user's own treatments and to those of colleagues.
 */
const ALL = { own: true, others: true };
/**
 * May see all amounts, so that tests about other things are not affected by hidden ones. The tooth
 * numbering matters to the search test, where Tooth36 is number 19.
 */
const OWNER: TreatmentViewer = { bills: { memberId: 'owner', ...ALL }, prices: ALL, toothNumbering: 'uns' };
/**
 * Negative hours give a time in the past.
 */
const after = (hours: number) => new Date(Date.now() + hours * HOUR_MS).toISOString();

/**
 * Replaced before each test, so the helpers must read it when they are called.
 */
let database: Awaited<ReturnType<typeof openTestDatabase>>;
/**
 * Keeps counting across tests, which is enough to keep the generated ids distinct.
 */
let nextId = 0;
/**
 * An id in the given row replaces the generated one, because the row is spread last. The cast lets
 * tests leave out columns that do not matter to them.
 */
const add = async <Table extends keyof ClinicDatabase>(table: Table, row: Partial<ClinicDatabase[Table]>) => {
  const values = { id: `${table}-${nextId++}`, ...row };
  await database.db
    .insertInto(table)
    .values(values as never)
    .execute();
  return values.id;
};
/**
 * The defaults give a treatment of the patient that costs 100 USD, so amounts paid in the tests
 * can be read as percentages. Fields in `row` override them.
 */
const addTreatment = (id: string, row: Partial<ClinicDatabase['treatments']> = {}) =>
  add('treatments', { id, patient_profile_id: 'rana', amount: 100, currency: 'USD', ...row } as never);
/**
 * Uses the currency of the default price, so that the payment is subtracted from it.
 */
const pay = (treatment_id: string, amount: number) =>
  add('transactions', {
    treatment_id,
    amount,
    currency: 'USD',
    kind: 'paid_by_patient_to_organization',
    paid_at: after(-1),
  });

/**
 * Each test names just the filters it is about; the others stay null. The rows are decoded as
 * well, so labels and teeth can be compared as arrays.
 */
const list = async (filters: Partial<PatientTreatmentsFilters> = {}, searchText = '', rights = OWNER) => {
  const build = createBuildPatientTreatmentsQuery(
    'rana',
    { ...EMPTY_PATIENT_TREATMENTS_FILTERS, ...filters },
    searchText,
    rights,
  );
  return (await build(database.db, 'sqlite3', dbHelpers).execute()).map(decodeTreatmentRow);
};
/**
 * Takes the same arguments as `list` and keeps the order of the rows.
 */
const idsOf = async (...asked: Parameters<typeof list>) => (await list(...asked)).map(({ id }) => id);

// The function returned at the end is run by Vitest after each test and closes the database.
beforeEach(async () => {
  database = await openTestDatabase();
  await add('patient_profiles', {
    id: 'rana',
    organization_id: 'clinic',
    first_name: 'رنا',
    last_name: 'الحلبي',
  } as never);
  // The ids of member and user differ, so a join that mixed them up would find no name.
  await add('user_organization_associations', { id: 'huda', user_id: 'huda-user' } as never);
  await add('user_profiles', { user_id: 'huda-user', first_name: 'هدى', last_name: 'السيّد' });
  await add('treatment_types', { id: 'crown', name: 'Crown' } as never);
  return () => database.powersync.close();
});

describe('a patient’s treatments', () => {
  it('have their service, doctor, labels, teeth and remaining amount, also without a service', async () => {
    // Was created last but started first, which shows that the start decides the order if there is
    // one.
    await addTreatment('first', { starts_at: after(-30), created_at: after(-1) });
    // Has no start, so it is placed by its creation 20 hours ago, between starts 10 and 30 hours
    // ago.
    await addTreatment('planned', { created_at: after(-20) });
    await addTreatment('latest', {
      starts_at: after(-10),
      treatment_type_id: 'crown',
      assigned_organization_member_id: 'huda',
    });
    // Belongs to another patient and must not be listed.
    await addTreatment('of another', { patient_profile_id: 'sami' });
    // Leaves 40 of the price of 100.
    await pay('latest', 60);
    // The second clinic's name must neither be shown nor give the treatment a second row.
    for (const [organization_id, name] of [
      ['clinic', 'تاج زيركون'],
      ['elsewhere', 'ي'],
    ] as const) {
      await add('treatment_type_organization_customizations', { treatment_type_id: 'crown', organization_id, name });
    }
    await add('treatment_labels', { id: 'urgent', label: 'استعجال', hex_color: '#ff0000' } as never);
    // Two devices may have added the same label and tooth.
    for (const _device of [1, 2]) {
      // The links get different generated ids, so both are stored, yet the label and the tooth are
      // expected once.
      await add('treatment_label_associations', { treatment_id: 'latest', treatment_label_id: 'urgent' });
      await add('treatment_tooth_associations', { treatment_id: 'latest', tooth_id: 'Tooth36' });
    }

    const rows = await list();
    // The two treatments without a service are kept, with null as its name.
    expect(rows.map(({ id, treatment_type_name }) => [id, treatment_type_name])).toEqual([
      ['latest', 'تاج زيركون'],
      ['planned', null],
      ['first', null],
    ]);
    expect(rows[0]).toMatchObject({
      amount: 100,
      currency: 'USD',
      remaining_amount: 40,
      assigned_organization_member_user_first_name: 'هدى',
      assigned_organization_member_user_last_name: 'السيّد',
      labels: [{ id: 'urgent', label: 'استعجال', hex_color: '#ff0000' }],
      label_ids: ['urgent'],
      tooth_ids: ['Tooth36'],
    });
  });

  // Each pair holds the price and the remaining amount. Without the right to prices both are
  // hidden, even if the payments may be read; without the right to payments the price stays and
  // just the remainder is null.
  it.each<[string, Partial<TreatmentViewer>, Record<'mine' | 'colleague', [number | null, number | null]>]>([
    ['everything', {}, { mine: [100, 40], colleague: [100, 40] }],
    ['no price of colleagues', { prices: { own: true, others: false } }, { mine: [100, 40], colleague: [null, null] }],
    [
      'no payment of colleagues',
      { bills: { memberId: 'me', own: true, others: false } },
      { mine: [100, 40], colleague: [100, null] },
    ],
  ])('have only the amounts that a user who can read %s may know', async (_, rights, expected) => {
    // Stored on both treatments, so that a null in the result can come only from the viewer's
    // rights.
    const share = { assigned_organization_member_profit_share: 0.4, assigned_organization_member_expense_share: 0.3 };
    await addTreatment('mine', { assigned_organization_member_id: 'me', ...share });
    await addTreatment('colleague', { assigned_organization_member_id: 'huda', ...share });
    await pay('mine', 60);
    await pay('colleague', 60);

    // This viewer is the doctor of "mine". The rights of the case are spread last and replace
    // `bills` or `prices` as a whole.
    const member = { ...OWNER, bills: { memberId: 'me', ...ALL }, ...rights };
    const rows = await list({}, '', member);
    // Compared by id, so the order of the rows does not matter here.
    expect(Object.fromEntries(rows.map((row) => [row.id, [row.amount, row.remaining_amount]]))).toEqual(expected);
    for (const row of rows) {
      // Currency and shares follow the price: they are shown with it or hidden with it.
      const knowsPrice = row.amount !== null;
      expect([row.currency, row.assigned_organization_member_profit_share]).toEqual(
        knowsPrice ? ['USD', 0.4] : [null, null],
      );
      expect(row.assigned_organization_member_expense_share).toBe(knowsPrice ? 0.3 : null);
    }
    // Filters must not reveal hidden amounts.
    const known = rows.filter(({ remaining_amount }) => remaining_amount !== null).map(({ id }) => id);
    // The four states together cover any balance, so a treatment can be missing only because its
    // bill is hidden. Both lists come from the same query and need no sorting.
    expect(await idsOf({ paymentStatuses: ['unpaid', 'partial', 'paid', 'overpaid'] }, '', member)).toEqual(known);
  });

  it('are filtered by status, day, service, doctor and label', async () => {
    // Without a start it counts as upcoming.
    await addTreatment('undated');
    await addTreatment('ongoing', { starts_at: after(-1), assigned_organization_member_id: 'huda' });
    await addTreatment('done', { starts_at: after(-100), ends_at: after(-90), treatment_type_id: 'crown' });
    // Months count from zero, so this is one minute before the end of 10 March, local time. The
    // next treatment starts at the midnight that follows, which the end date must exclude.
    await addTreatment('late', { starts_at: new Date(2026, 2, 10, 23, 59).toISOString() });
    await addTreatment('next day', { starts_at: new Date(2026, 2, 11).toISOString() });
    // Two labels that both match the filter must still give the treatment once.
    await add('treatment_label_associations', { treatment_id: 'done', treatment_label_id: 'a' });
    await add('treatment_label_associations', { treatment_id: 'done', treatment_label_id: 'b' });
    const march10 = new Date(2026, 2, 10).toISOString();

    // Values within one filter are alternatives, while different filters must hold together. With
    // Huda or no doctor and the status upcoming, "ongoing" fails by its status and just "undated"
    // is left.
    const cases: [Partial<PatientTreatmentsFilters>, string[]][] = [
      [{ statuses: ['upcoming'] }, ['undated']],
      [{ statuses: ['done', 'upcoming'] }, ['done', 'undated']],
      [{ startDate: march10, endDate: march10 }, ['late']],
      [{ treatmentTypeIds: ['crown'] }, ['done']],
      [{ doctorIds: ['huda'] }, ['ongoing']],
      [{ doctorIds: ['huda', null], statuses: ['upcoming'] }, ['undated']],
      [{ labelIds: ['a', 'b'] }, ['done']],
    ];
    for (const [filters, expected] of cases) {
      // Both sides are sorted, as this test is not about order. The filters are passed as the
      // message, to tell which case failed.
      expect((await idsOf(filters)).sort(), JSON.stringify(filters)).toEqual(expected.sort());
    }
  });

  it('are filtered by payment state', async () => {
    // Amounts paid towards 100. Paying 99.996 leaves 0.004, which is too little to be owed, and
    // 130 leaves -30, which is overpaid.
    const paid = { unpaid: 0, partial: 40, 'paid almost': 99.996, paid: 100, 'too much': 130 };
    for (const [id, amount] of Object.entries(paid)) {
      await addTreatment(id);
      // Even the unpaid treatment gets a transaction, of 0, so the state must follow from the sum
      // and not from whether a payment exists.
      await pay(id, amount);
    }
    // Nothing can be owed on a price of 0, and a missing price is treated as 0, so both count as
    // paid.
    await addTreatment('free', { amount: 0 });
    await addTreatment('unpriced', { amount: null });

    expect(await idsOf({ paymentStatuses: ['unpaid'] })).toEqual(['unpaid']);
    expect(await idsOf({ paymentStatuses: ['partial'] })).toEqual(['partial']);
    expect(await idsOf({ paymentStatuses: ['overpaid'] })).toEqual(['too much']);
    // No treatment here is given a start or a creation time, so the ids decide the order.
    expect(await idsOf({ paymentStatuses: ['paid'] })).toEqual(['free', 'paid', 'paid almost', 'unpriced']);
    expect(await idsOf({ paymentStatuses: ['partial', 'unpaid'] })).toEqual(['partial', 'unpaid']);
  });

  // Each word must be found, but in any order and in different fields, such as the service and a
  // tooth. Vowel marks, forms of alef and Arabic digits make no difference, and the percent sign
  // need not occur in the text. «تاج ألم» finds nothing because its words are in two different
  // treatments, and a lone dot leaves no word to search for, so both are listed.
  it.each([
    ['زيركون تاج', ['crown']],
    ['السيد', ['crown']],
    ['الم', ['noted']],
    ['أَلَم ١٢', ['noted']],
    ['12%', ['noted']],
    ['عاجل', ['noted']],
    ['تاج ١٩', ['crown']],
    ['تاج ألم', []],
    [' . ', ['crown', 'noted']],
  ])('are found by “%s”', async (searchText, expected) => {
    // Gives the service an Arabic name by translation, whereas the first test did so by a clinic's
    // customization.
    await add('treatment_types_translations', { treatment_type_id: 'crown', locale: 'ar_SY', name: 'تاج زيركون' });
    await addTreatment('crown', { treatment_type_id: 'crown', assigned_organization_member_id: 'huda' });
    // In the viewer's numbering this tooth is 19, the number searched for together with the
    // service.
    await add('treatment_tooth_associations', { treatment_id: 'crown', tooth_id: 'Tooth36' });
    // The mark on the first word and the Latin digits differ from what the cases type.
    await addTreatment('noted', { notes: 'ألمٌ بعد 12 يومًا' });
    await add('treatment_labels', { id: 'urgent', label: 'عاجل' } as never);
    await add('treatment_label_associations', { treatment_id: 'noted', treatment_label_id: 'urgent' });
    expect(await idsOf({}, searchText)).toEqual(expected);
  });
});

it('lists each service and doctor of a patient’s treatments once', async () => {
  await addTreatment('one', { treatment_type_id: 'crown', assigned_organization_member_id: 'huda' });
  await addTreatment('two', { treatment_type_id: 'crown', assigned_organization_member_id: 'huda' });
  await addTreatment('three', { treatment_type_id: 'crown' });
  // Neither this service nor its patient may show up among the facets.
  await addTreatment('of another', { treatment_type_id: 'filling', patient_profile_id: 'sami' });
  // The patient is optional, to test the query without one.
  const facets = (patientId?: string) => createBuildPatientTreatmentFacetsQuery(patientId)(database.db).execute();
  // Three treatments give two rows, as the first two share service and doctor. The third has the
  // same service but no doctor, which is a combination of its own.
  expect((await facets('rana')).map((row) => row.assigned_organization_member_id).sort()).toEqual(['huda', null]);
  // Without a patient nothing is returned, rather than the treatments of all patients.
  expect(await facets()).toEqual([]);
});

it('returns the selected treatments with the clinic’s names of services', async () => {
  // Both translations have the same service and locale, so just the clinic sets them apart. The
  // clinic's own is expected to win.
  const translation = { treatment_type_id: 'crown', locale: 'ar_SY' } as const;
  await add('treatment_types_translations', { ...translation, name: 'تاج' });
  await add('treatment_types_translations', { ...translation, organization_id: 'clinic', name: 'إكليل' });
  await add('treatment_type_organization_customizations', {
    treatment_type_id: 'crown',
    organization_id: 'clinic',
    name: '',
  });
  await addTreatment('a', { treatment_type_id: 'crown' });
  await addTreatment('b');
  // Is not selected below, so it must not be returned.
  await addTreatment('c');
  // Sorting makes the comparison independent of the row order, which this query does not define.
  const choose = async (...ids: string[]) => {
    const build = createBuildPatientTreatmentsForQuickPaymentQuery({ selectedTreatments: new Set(ids) });
    return (await build(database.db).execute()).map(({ id, name, amount }) => [id, name, amount]).sort();
  };
  // A treatment without a service can still be paid for, so it is returned with null as its name.
  expect(await choose('a', 'b')).toEqual([
    ['a', 'إكليل', 100],
    ['b', null, 100],
  ]);
  // An empty selection must match nothing; SQLite accepts an empty `in` list and finds no rows.
  expect(await choose()).toEqual([]);
});

it('lists a patient’s treatments for a picker, newest first, searched by the clinic’s names', async () => {
  await add('treatment_type_organization_customizations', {
    treatment_type_id: 'crown',
    organization_id: 'clinic',
    name: 'تاج أماميّ',
  });
  // The note holds a word that the service name lacks, to show below that the picker does not
  // search notes.
  await addTreatment('old', { treatment_type_id: 'crown', created_at: after(-2), notes: 'حشوة' });
  await addTreatment('new', { created_at: after(-1) });
  await addTreatment('of another', { patient_profile_id: 'samer' });
  // The defaults are the patient and the clinic of the setup, so each call names just what it
  // changes.
  const offer = async (typed = '', patientId: string | null = 'rana', organizationId = 'clinic') => {
    const query = createBuildTreatmentsListQuery(patientId, organizationId, OWNER)(
      database.db,
      'sqlite3',
      dbHelpers,
      typed,
    );
    // The builder may return no query, in which case the result is undefined and not an empty
    // list.
    return (await query?.execute())?.map(({ key }) => key);
  };
  expect(await offer()).toEqual(['new', 'old']);
  // Found although typed without the hamza and the doubling mark of the stored name.
  expect(await offer('امامي')).toEqual(['old']);
  expect(await offer('حشوة')).toEqual([]);
  // The patient belongs to another clinic than the one asked for, so none of the treatments is
  // offered.
  expect(await offer('', 'rana', 'elsewhere')).toEqual([]);
  // Without a patient there is nothing to query.
  expect(await offer('', null)).toBeUndefined();
});

it('returns one treatment with all that the top of its page shows', async () => {
  await addTreatment('a', { treatment_type_id: 'crown', assigned_organization_member_id: 'huda' });
  await addTreatment('without service');
  await add('treatment_tooth_associations', { treatment_id: 'a', tooth_id: 'Tooth11' });
  // Each clinic's name for the service is its own id, so the result tells whose name was used.
  for (const organization_id of ['clinic', 'elsewhere']) {
    await add('treatment_type_organization_customizations', {
      treatment_type_id: 'crown',
      organization_id,
      name: organization_id,
    });
  }
  // The euro price was updated, so 95 must replace 90. The Syrian price is older than that update
  // but is kept, as the latest time is taken for each currency.
  for (const [currency, amount, updated_at] of [
    ['EUR', 90, '2026-01-01'],
    ['EUR', 95, '2026-01-02'],
    ['SYP', 13000, '2026-01-01'],
  ] as const) {
    await add('treatment_other_currency_amounts', { treatment_id: 'a', currency, amount, updated_at });
  }
  const read = (id: string, organizationId?: string) =>
    createBuildTreatmentForLayoutQuery(id, organizationId)(database.db, 'sqlite3', dbHelpers).execute();

  // The rest must be empty: neither the second clinic's name nor the several prices may multiply
  // the row.
  const [row, ...more] = await read('a', 'clinic');
  expect(more).toEqual([]);
  // This query's lists are not decoded, so they are compared as JSON text. Without labels that is
  // an empty array.
  expect(row).toMatchObject({
    treatment_type_name: 'clinic',
    patient_first_name: 'رنا',
    assigned_organization_member_user_id: 'huda-user',
    assigned_organization_member_user_first_name: 'هدى',
    labels: '[]',
    label_ids_array: '[]',
    tooth_ids_array: '["Tooth11"]',
  });
  expect(JSON.parse(row?.other_currency_amounts ?? '')).toEqual([
    { currency: 'EUR', amount: 95 },
    { currency: 'SYP', amount: 13000 },
  ]);
  // The join to the service is an inner one, so this treatment has no row although its clinic is
  // right.
  expect(await read('without service', 'clinic')).toEqual([]);
  // A user of several clinics has all their treatments on the device, but other permissions in each.
  expect(await read('a', 'elsewhere')).toEqual([]);
});
