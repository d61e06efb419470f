/*
 * The tests store labs, lab services and categories through the submit functions, then read the
 * tables back, and also check which services and groups the picker queries offer. Each test starts
 * with an empty database and inserts the rows it needs. The new lab and category below stand for
 * entries made within the service form, so several tests look at whether they are stored along
 * with the service.
 */
import type { TableName } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { submitAddOrEditLab } from '../lab/submitAddOrEditLab';
import {
  createBuildLabServiceComboboxQuery,
  createBuildLabServiceGroupsQuery,
} from './createBuildLabServiceComboboxQuery';
import { submitAddOrEditLabService } from './submitAddOrEditLabService';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

/**
 * The country decides how local phone numbers are read: with IQ, 0770 123 4567 is stored as
 * +9647701234567.
 */
const clinic = { organizationId: 'clinic', defaultCountry: 'IQ' };
const all = (table: TableName) => database.db.selectFrom(table).selectAll().execute();
/**
 * Puts rows into the clinic unless a row names another `organization_id`, since the row is spread
 * last. The cast lets the tests leave out columns that don't matter to them.
 */
const insert = (table: TableName, ...rows: object[]) =>
  database.db
    .insertInto(table)
    .values(rows.map((row) => ({ organization_id: 'clinic', ...row })) as never)
    .execute();

/**
 * The phone numbers cover three cases: one that can be normalized, one that can't and is kept as
 * typed, and an empty one that is dropped.
 */
const newLab = {
  id: 'new',
  name: 'النور',
  values: { name: ' النور ', phone_numbers: ['0770 123 4567', 'تحويلة 12', ''], notes: ' ' },
};
const newCategory = { id: 'crowns', name: 'تيجان' };
/**
 * The amount is a sum as typed by the user and must be stored as its result, 35. The category id
 * equals that of `newCategory`, which is what makes the new category the chosen one.
 */
const values = {
  name: ' تاج ',
  description: '',
  default_amount: '20+15',
  default_currency: 'USD',
  unit: 'tooth',
  category_id: 'crowns',
};

it('stores a service with the new lab and category from its form', async () => {
  const service = await submitAddOrEditLabService(database.db, {
    ...clinic,
    values,
    labId: 'new',
    newLab,
    newCategory,
  });
  // The returned `key` is the id of the stored row, so a caller can select the new service right
  // away.
  expect(await all('lab_services')).toMatchObject([
    {
      id: service?.key,
      lab_id: 'new',
      name: 'تاج',
      description: null,
      default_amount: 35,
      unit: 'tooth',
      category_id: 'crowns',
    },
  ]);
  expect(await all('labs')).toMatchObject([
    {
      id: 'new',
      name: 'النور',
      notes: null,
      phone_numbers: '["+9647701234567","تحويلة 12"]',
      organization_id: 'clinic',
    },
  ]);
  expect(await all('lab_service_categories')).toMatchObject([newCategory]);
});

// The form still carries the new lab and category, but the lab picked is `known` and the category
// is empty. Neither new id is referred to by the service, so neither may leave a row behind.
it('stores no new lab or category that is not chosen in the end', async () => {
  const chosen = { ...clinic, values: { ...values, category_id: null }, labId: 'known', newLab, newCategory };
  await submitAddOrEditLabService(database.db, chosen);
  expect([...(await all('labs')), ...(await all('lab_service_categories'))]).toEqual([]);
});

it('stores neither lab nor category when the service cannot be stored', async () => {
  // `trim` returns a symbol, which can't be stored as a database value. The failure thus comes
  // from storing the service rather than from a missing name.
  const unstorable = { ...values, name: { trim: () => Symbol('no text') } as never };
  await expect(
    submitAddOrEditLabService(database.db, { ...clinic, values: unstorable, labId: 'new', newLab, newCategory }),
  ).rejects.toThrow();
  // A failure must leave no rows behind, or a second attempt would meet a lab and a category that
  // are already there.
  expect([...(await all('labs')), ...(await all('lab_service_categories'))]).toEqual([]);
});

it('changes only the given values, and never the service’s lab', async () => {
  await insert('lab_services', { id: 's1', lab_id: 'noor', name: 'تاج', default_amount: 30, description: 'زيركون' });
  await insert('labs', { id: 'noor', name: 'النور', phone_numbers: '["+963944123456"]', address: 'دمشق' });
  // With a `labServiceId` this is an edit: the price changes from 30 to 40, while `labId` and
  // `newLab` are ignored. The check on `labs` further down also finds a single row, so the new lab
  // wasn't stored.
  await submitAddOrEditLabService(database.db, {
    ...clinic,
    values: { default_amount: 40 },
    labServiceId: 's1',
    labId: 'new',
    newLab,
  });
  expect(await all('lab_services')).toMatchObject([
    { lab_id: 'noor', name: 'تاج', default_amount: 40, description: 'زيركون' },
  ]);
  // The same rule for a lab: the emptied address becomes null, and the name and phone numbers,
  // which aren't given, stay.
  await submitAddOrEditLab(database.db, { ...clinic, values: { address: '' }, labId: 'noor' });
  expect(await all('labs')).toMatchObject([{ name: 'النور', phone_numbers: '["+963944123456"]', address: null }]);
});

it('lists the available services by lab, and the one to keep', async () => {
  const gone = { archived_at: '2026-01-01' };
  // Lab `b` is inserted before `a`, so the expected order must come from the names.
  await insert('labs', { id: 'b', name: 'ب' }, { id: 'a', name: 'أ' }, { id: 'closed', name: 'ج', ...gone });
  await insert('lab_service_categories', { id: 'crowns', name: 'تيجان' });
  // The last three services are each unavailable for a different reason: archived itself, in an
  // archived lab, or in another organization.
  await insert(
    'lab_services',
    { id: 'b1', lab_id: 'b', name: '1', category_id: 'crowns' },
    { id: 'a2', lab_id: 'a', name: '2' },
    { id: 'a1', lab_id: 'a', name: '1', category_id: 'crowns' },
    { id: 'old', lab_id: 'a', name: '3', ...gone },
    { id: 'c1', lab_id: 'closed', name: '1' },
    { id: 'foreign', lab_id: 'a', name: '1', organization_id: 'other' },
  );
  // Takes the id to keep and the filter as the query builder does, and returns the ids in the
  // order offered.
  const offered = async (...options: [string?, Parameters<typeof createBuildLabServiceComboboxQuery>[2]?]) =>
    (await createBuildLabServiceComboboxQuery('clinic', ...options)(database.db).execute()).map(({ key }) => key);
  expect(await offered()).toEqual(['a1', 'a2', 'b1']);
  // The kept service takes its usual place by name within its lab, before the services of the next
  // lab.
  expect(await offered('old')).toEqual(['a1', 'a2', 'old', 'b1']);
  // `c1` is offered although its lab is archived, and the empty list of labs filters nothing out.
  expect(await offered('c1', { by: 'lab', ids: [] })).toEqual(['a1', 'a2', 'b1', 'c1']);
  expect(await offered(undefined, { by: 'lab', ids: ['a'] })).toEqual(['a1', 'a2']);
  expect(await offered(undefined, { by: 'category', ids: ['crowns'] })).toEqual(['a1', 'b1']);

  // The rows are sorted here because the query sets no order. `a2` has no category, which gives
  // the null.
  const groups = await createBuildLabServiceGroupsQuery('clinic')(database.db).execute();
  expect(groups.map(({ lab_name, category_name }) => `${lab_name} ${category_name}`).toSorted()).toEqual([
    'أ null',
    'أ تيجان',
    'ب تيجان',
  ]);
});
