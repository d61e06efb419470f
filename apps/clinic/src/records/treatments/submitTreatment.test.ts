/*
 * Runs `submitTreatment` against a fresh database for each test and reads back the treatment, its
 * labels and its teeth. Most tests add `whole` first and then edit it through `edit`, which acts
 * as a form opened with those labels and teeth. Together they cover which columns an edit writes,
 * how it merges with changes made meanwhile, and that a failed edit leaves nothing behind.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { submitTreatment, TREATMENT_GONE_ERROR, type TreatmentValues } from './submitTreatment';

/**
 * Already in the stored format, so it can be compared with the row unchanged.
 */
const start = '2025-03-01T00:00:00.000Z';
/**
 * The labels are deliberately usable out of order: rows are read back sorted, as 'child',
 * 'urgent'. The two lists are not columns of the treatment, so the tests split them off before
 * comparing.
 */
const whole = {
  treatment_type_id: 'filling',
  notes: 'قديمة',
  starts_at: start,
  ends_at: '2025-03-02T20:59:59.000Z',
  amount: 100,
  currency: 'USD',
  assigned_organization_member_id: 'rana',
  assigned_organization_member_profit_share: 0.4,
  assigned_organization_member_expense_share: 0,
  label_ids: ['urgent', 'child'],
  involved_teeth: ['Tooth11', 'Tooth12'],
};

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
});
afterEach(() => powersync.close());

type Options = Parameters<typeof submitTreatment>[1];
/**
 * The options are spread last, so a test can replace any default, including the patient.
 */
const add = (values: TreatmentValues, options: Partial<Options> = {}) =>
  submitTreatment(db, { values, patientId: 'salma', initialLabelIds: [], initialToothIds: [], ...options });
/**
 * A missing list means none, so an edit without these would remove the links. `edit` fills them in
 * unless a test gives its own.
 */
const lists = { label_ids: whole.label_ids, involved_teeth: whole.involved_teeth };
/** Edits a treatment whose form was opened with `whole`. */
const edit = (id: string, changes: TreatmentValues, options: Partial<Options> = {}) =>
  submitTreatment(db, {
    values: { ...lists, ...changes, id },
    patientId: 'somebody else',
    initialLabelIds: whole.label_ids,
    initialToothIds: whole.involved_teeth,
    ...options,
  });

/**
 * Takes the first row without a condition, so it suits tests that store a single treatment.
 */
const treatment = () => db.selectFrom('treatments').selectAll().executeTakeFirstOrThrow();
/**
 * The ids are selected too, so a test can tell a link that was kept from one that was removed and
 * added again.
 */
const labels = () =>
  db
    .selectFrom('treatment_label_associations')
    .select(['id', 'treatment_label_id as thing'])
    .orderBy('thing')
    .execute();
const teeth = () =>
  db.selectFrom('treatment_tooth_associations').select(['id', 'tooth_id as thing']).orderBy('thing').execute();
const things = (rows: { thing: string | null }[]) => rows.map(({ thing }) => thing);

it('adds a treatment with its teeth and labels', async () => {
  const { treatmentId } = await add(whole);
  const { label_ids, involved_teeth, ...columns } = whole;
  expect(await treatment()).toMatchObject({ ...columns, id: treatmentId, patient_profile_id: 'salma' });
  expect(things(await labels())).toEqual(['child', 'urgent']);
  expect(things(await teeth())).toEqual(involved_teeth);
});

// The columns are the title, the edited values, the options and the expected row. An amount of 100
// / 3 is stored as 33.33, while a share of 1 / 3 stays unrounded. With `keepFinancials` the amount
// and currency stay at 100 and USD, yet the assigned member still changes to 'omar'.
it.each<[string, TreatmentValues, Partial<Options>, object]>([
  ['only the given values', { notes: 'جديدة' }, {}, { ...whole, notes: 'جديدة' }],
  ['null for an emptied text', { notes: '' }, {}, { notes: null }],
  [
    'null for null, and 0 for 0',
    { amount: null, assigned_organization_member_profit_share: 0 },
    {},
    {
      amount: null,
      assigned_organization_member_profit_share: 0,
      assigned_organization_member_expense_share: 0,
    },
  ],
  [
    'a price in whole cents, but a share as it was agreed',
    { amount: 100 / 3, assigned_organization_member_profit_share: 1 / 3 },
    {},
    { amount: 33.33, assigned_organization_member_profit_share: 1 / 3 },
  ],
  ['dates in the sortable format', { ends_at: '2025-03-04T00:00:00Z' }, {}, { ends_at: '2025-03-04T00:00:00.000Z' }],
  [
    'no price with keepFinancials',
    { amount: 5, currency: 'SYP', assigned_organization_member_id: 'omar' },
    { keepFinancials: true },
    {
      amount: 100,
      currency: 'USD',
      assigned_organization_member_id: 'omar',
    },
  ],
])('an edit writes %s', async (_, changes, options, expected) => {
  const { treatmentId } = await add(whole);
  await edit(treatmentId, changes, options);
  const { label_ids, involved_teeth, ...columns } = expected as typeof whole;
  // Just the expected columns are compared, so a row of the table may list a single one. The
  // patient stays 'salma' although `edit` passes another, because an update never writes the
  // patient.
  expect(await treatment()).toMatchObject({ ...columns, patient_profile_id: 'salma' });
});

it('keeps what colleagues changed while the form was open', async () => {
  const { treatmentId } = await add(whole);
  const moved = '2025-04-01T00:00:00.000Z';
  // This first edit plays the colleague: it moves the start and adds the label 'vip' and Tooth13.
  await edit(treatmentId, {
    starts_at: moved,
    label_ids: ['child', 'urgent', 'vip'],
    involved_teeth: ['Tooth11', 'Tooth12', 'Tooth13'],
  });
  const before = { labels: await labels(), teeth: await teeth() };

  // The second form was opened before that. Its start is the same instant as the initial one,
  // since 03:00 at +03:00 is midnight UTC, so it is not written and the moved start survives. Its
  // end is missing although the form was opened with one, so that is emptied.
  await edit(
    treatmentId,
    { starts_at: '2025-03-01T03:00:00+03:00', label_ids: ['urgent', 'vip'], involved_teeth: ['Tooth12', 'Tooth13'] },
    { initialDates: whole },
  );
  expect(await treatment()).toMatchObject({ starts_at: moved, ends_at: null });
  // Sorted, the labels were 'child', 'urgent', 'vip'. The form removed 'child', and its 'vip' was
  // there already, so the other two rows remain with their ids and no duplicate appears.
  expect(await labels()).toEqual(before.labels.slice(1));
  expect(await teeth()).toEqual(before.teeth.slice(1));
});

it('saves nothing if an edit fails', async () => {
  const { treatmentId } = await add(whole);
  // An object cannot be bound as a tooth id, so only the last statement fails.
  const broken = { notes: 'جديدة', label_ids: [], involved_teeth: [{} as string] };
  await expect(edit(treatmentId, broken)).rejects.toThrow();
  expect(await treatment()).toMatchObject({ notes: 'قديمة' });
  // The edit had cleared the labels before it failed on the tooth; finding both again shows that
  // the transaction was rolled back.
  expect(await labels()).toHaveLength(2);
});

it('says if the treatment was deleted, and saves nothing then', async () => {
  const { treatmentId } = await add(whole);
  await db.deleteFrom('treatments').execute();
  await expect(edit(treatmentId, { label_ids: ['vip'] })).rejects.toThrow(TREATMENT_GONE_ERROR);
  // The label links outlive the deleted treatment here. Had the edit gone on to save its lists,
  // 'vip' alone would be left.
  expect(await labels()).toHaveLength(2);
});

it('switches the service to per-tooth pricing if agreed, for new treatments only', async () => {
  await db
    .insertInto('treatment_type_organization_customizations')
    .values({ id: 'price', unit: null } as never)
    .execute();
  // Reads the stored unit anew on each call, so it can be compared before and after.
  const unit = async () =>
    (await db.selectFrom('treatment_type_organization_customizations').select('unit').executeTakeFirstOrThrow()).unit;
  const adoptToothPricing = { customizationId: 'price' };
  const { treatmentId } = await add(whole);
  // The option is passed to an edit as well, where it must have no effect.
  await edit(treatmentId, {}, { adoptToothPricing });
  expect(await unit()).toBeNull();
  await add(whole, { adoptToothPricing });
  // The switch runs after the treatment's transaction but before `submitTreatment` resolves, so it
  // can be read right away.
  expect(await unit()).toBe('tooth');
});
