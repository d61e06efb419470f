/*
 * Runs the list and category queries against a real test database, seen from the clinic `noor`.
 * Each test gets a new database with shared services, own ones, one of another clinic, and prices
 * whose dates decide both the choice of a price and the order of the list. A service's id doubles
 * as its name, so the expected texts show which row was found.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildTreatmentTypeCategoriesQuery } from './createBuildTreatmentTypeCategoriesQuery';
import { createBuildTreatmentTypeComboboxQuery } from './createBuildTreatmentTypeComboboxQuery';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

const insert = (table: string, row: Record<string, string | number | null>) => {
  // Puts `id` first exactly once, whether or not the row has one. A given id wins over the random
  // one, because the row is spread after it.
  const names = ['id', ...Object.keys(row).filter((name) => name !== 'id')];
  const values = { id: crypto.randomUUID(), ...row };
  return database.powersync.execute(
    `INSERT INTO ${table} (${names}) VALUES (${names.map(() => '?')})`,
    names.map((name) => values[name as 'id']),
  );
};

beforeEach(async () => {
  database = await openTestDatabase();
  const type = (id: string, organization_id: string | null) =>
    insert('treatment_types', { id, name: id, organization_id, updated_at: '2026-01-01' });
  await type('shared, priced', null);
  await type('shared', null);
  await type('own', 'noor');
  await type('own, archived', 'noor');
  await type('of others', 'amal');
  await insert('treatment_types_translations', { treatment_type_id: 'shared', name: 'تقليح', locale: 'ar_SY' });
  for (const id of ['crowns', 'old', 'empty']) {
    await insert('treatment_type_categories', { id, name: id, organization_id: 'noor' });
  }
  // One number sets both dates: day 3 gives `2026-02-03`. It must stay a single digit, or the text
  // no longer sorts as a date.
  const price = (treatment_type_id: string, amount: number, day: number, more: object = {}) =>
    insert('treatment_type_organization_customizations', {
      treatment_type_id,
      amount,
      organization_id: 'noor',
      created_at: `2026-02-0${day}`,
      updated_at: `2026-02-0${day}`,
      ...more,
    });
  await price('own', 140, 3, { category_id: 'crowns', unit: 'tooth', archived: 0 });
  await price('own, archived', 10, 4, { category_id: 'old', archived: 1 });
  // Two devices priced it without knowing of each other.
  await price('shared, priced', 70, 6);
  // Older than the row before it, though inserted later, so 60 is expected and insertion order
  // can't explain it.
  await price('shared, priced', 60, 5);
  // A price of another clinic, which must not show: `noor` sees this service with a null amount.
  await price('shared', 99, 7, { organization_id: 'amal' });
});
afterEach(() => database.powersync.close());

const list = async (options: Partial<Parameters<typeof createBuildTreatmentTypeComboboxQuery>[1]> = {}) => {
  const build = createBuildTreatmentTypeComboboxQuery('noor', { hideArchived: true, ...options });
  const rows = await build(database.db).execute();
  return rows.map(({ treatment_type_name, amount }) => `${treatment_type_name}: ${amount}`);
};

it('lists each service once, with the clinic’s oldest price, the most recently updated first', async () => {
  // Days 5 and 3 put the priced services in this order, and the one without an own price comes
  // last, under its translated name.
  expect(await list()).toEqual(['shared, priced: 60', 'own: 140', 'تقليح: null']);
});

it.each([
  [{ hideArchived: false }, ['shared, priced: 60', 'own, archived: 10', 'own: 140', 'تقليح: null']],
  [{ showPublic: false }, ['shared, priced: 60', 'own: 140']],
  [{ categoryIds: ['crowns', 'old'] }, ['own: 140']],
])('filters by %j', async (options, expected) => {
  // With archived ones, day 4 falls between days 5 and 3. Without public ones, `shared` goes, as
  // its only price belongs to `amal`, while `shared, priced` stays. The category `old` adds
  // nothing, since its one service is archived and `list` hides those by default.
  expect(await list(options)).toEqual(expected);
});

it('offers the categories that hold a service', async () => {
  const names = async (hideArchived: boolean) =>
    (await createBuildTreatmentTypeCategoriesQuery('noor', { hideArchived })(database.db).execute()).map(
      ({ name }) => name,
    );
  // `old` holds only an archived service, so it depends on the option; `empty` is missing either
  // way.
  expect(await names(true)).toEqual(['crowns']);
  expect(await names(false)).toEqual(['crowns', 'old']);
});
