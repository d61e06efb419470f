/*
 * Tests saving the chosen services against a real test database, opened afresh for each test. The
 * ids that one save returns are passed to the next as `owned`, which is how a later save knows
 * what it may archive. The tests follow this chain through unticking, reviving, matching by name
 * and a failure midway, and look at the rows in use as well as at the bare row counts.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { submitAddOrEditService } from '#/records/services/form/submitAddOrEditService';
import { createBuildServicesQuery } from '#/records/services/list/createBuildServicesQuery';
import { openTestDatabase } from '#test/openTestDatabase';
import { type ChosenService, saveOnboardingServices } from './saveOnboardingServices';
import { SERVICE_CATALOGUE } from './serviceCatalogue';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
const organizationId = 'noor';

beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

const EIGHT: readonly ChosenService[] = SERVICE_CATALOGUE.flatMap((category) =>
  category.services.map(({ name, unit }) => ({
    name,
    categoryName: category.name,
    amount: 25,
    currency: 'USD' as const,
    unit,
  })),
).slice(0, 8);
/**
 * These two are named because the tests untick or match them singly.
 */
const [CLEANING, FLUORIDE, ...SIX] = EIGHT as [ChosenService, ChosenService, ...ChosenService[]];

/**
 * Without `owned` a save acts as the first one, with no services known as added by it.
 */
const save = async (rows: readonly ChosenService[], owned?: readonly string[]) =>
  (await saveOnboardingServices(database.db, { organizationId, rows, ownedTreatmentTypeIds: owned }))
    .ownedTreatmentTypeIds;
const stored = () => createBuildServicesQuery(organizationId)(database.db).execute();
const inUse = async () => (await stored()).filter(({ archived }) => !archived);
/**
 * Counts archived rows and those of every clinic, so that duplicates show up even where `inUse`
 * would hide them.
 */
const countOf = async (table: 'treatment_types' | 'treatment_type_categories') =>
  (await database.db.selectFrom(table).select('id').execute()).length;

it('stores eight services with category, price and unit; seven stay after one is unticked, and none is there twice', async () => {
  const owned = await save(EIGHT);
  expect(owned).toHaveLength(8);
  // Saving the same list again must give the same ids, not new rows.
  expect(await save(EIGHT, owned)).toEqual(owned);
  expect(await inUse()).toHaveLength(8);
  expect((await inUse()).find(({ name }) => name === 'حشوة أملغم')).toMatchObject({
    amount: 25,
    currency: 'USD',
    unit: 'tooth',
    category_name: 'ترميم',
  });

  await save([CLEANING, ...SIX], owned);
  expect(await inUse()).toHaveLength(7);
  expect((await inUse()).map(({ name }) => name)).not.toContain(FLUORIDE.name);

  // Ticking the service again must revive its archived row: a new one would make the count below 9
  // instead of 8.
  await save(EIGHT, owned);
  expect(await inUse()).toHaveLength(8);
  expect([await countOf('treatment_types'), await countOf('treatment_type_categories')]).toEqual([8, 4]);
});

it('finds services that the clinic already has by name, and archives only those that it added itself', async () => {
  // The trailing space checks that names match regardless of spaces around them.
  const initial = { name: `${CLEANING.name} `, amount: 40, currency: 'USD' };
  const { treatmentTypeId } = await submitAddOrEditService(database.db, { values: initial, organizationId });
  // In another clinic.
  await submitAddOrEditService(database.db, { values: { name: FLUORIDE.name }, organizationId: 'amal' });

  // Three rows yield one owned id: the first service exists already, and the other two are the
  // same name once trimmed. The other clinic's service of that name doesn't count as a match.
  const owned = await save([{ ...CLEANING, amount: null }, { ...FLUORIDE, name: ` ${FLUORIDE.name} ` }, FLUORIDE]);
  expect(owned).toHaveLength(1);
  expect(await inUse()).toHaveLength(2);
  // No price was entered here, so the clinic's stays.
  expect((await inUse()).find(({ treatment_type_id }) => treatment_type_id === treatmentTypeId)?.amount).toBe(40);

  // An empty list archives the owned service and leaves the one that the clinic had before.
  await save([], owned);
  expect((await inUse()).map(({ treatment_type_id }) => treatment_type_id)).toEqual([treatmentTypeId]);
});

it('brings an archived service back, and may archive it again', async () => {
  const owned = await save([CLEANING]);
  await save([], owned);
  // No owned ids are passed, so the archived row has to be found by name. The amount in Arabic
  // digits must be stored as the number 30.
  const revived = await save([{ ...CLEANING, amount: '٣٠' }]);
  expect(revived).toEqual(owned);
  expect(await inUse()).toMatchObject([{ amount: 30 }]);
  await save([], revived);
  expect(await inUse()).toEqual([]);
});

it('stores all or nothing', async () => {
  // Lets three services in and aborts the fourth insert, so the zero counts below prove that rows
  // already written are rolled back.
  await database.powersync.execute(
    `CREATE TEMP TRIGGER full BEFORE INSERT ON ps_data__treatment_types
     WHEN (SELECT count(*) FROM ps_data__treatment_types) = 3 BEGIN SELECT raise(ABORT, 'disk full'); END`,
  );
  await expect(save(EIGHT)).rejects.toThrow('disk full');
  expect([await countOf('treatment_types'), await countOf('treatment_type_categories')]).toEqual([0, 0]);
});
