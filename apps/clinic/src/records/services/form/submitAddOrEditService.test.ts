/*
 * Saves services to a test database that is opened anew for each test, then mostly reads them back
 * through the services query, where the clinic's own values lie over the shared row. The cases
 * cover new and shared services, partial and concurrent edits, archiving, and names that are
 * already taken.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildServicesQuery } from '../list/createBuildServicesQuery';
import { setServiceArchived } from '../setServiceArchived';
import { submitAddOrEditService } from './submitAddOrEditService';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
const organizationId = 'noor';

beforeEach(async () => {
  database = await openTestDatabase();
  // Has no organization_id, which makes it a service that all clinics share.
  await database.powersync.execute("INSERT INTO treatment_types (id, name) VALUES ('shared', 'تقليح')");
});
afterEach(() => database.powersync.close());

type Options = Partial<Parameters<typeof submitAddOrEditService>[1]>;
const submit = (values: Options['values'], more: Options = {}) =>
  submitAddOrEditService(database.db, { values: values ?? {}, organizationId, ...more });
const services = () => createBuildServicesQuery(organizationId)(database.db).execute();
const shared = async () => (await services()).find(({ treatment_type_id }) => treatment_type_id === 'shared');
/**
 * Counts the table's own rows, so that a second row for one service would show up.
 */
const countOf = async (table: 'treatment_type_organization_customizations' | 'treatment_type_categories') =>
  (await database.db.selectFrom(table).select('id').execute()).length;

/**
 * Holds the id but none of the values the form was opened with. changesOf then finds no column
 * unchanged, so all columns from toColumns are written, even those equal to what is stored.
 */
const EDITED = { initialValues: { treatment_type_id: 'shared' } };

it('adds a service with its price and a new category', async () => {
  // The amount has Arabic digits and an Arabic decimal separator, and is stored as the number
  // 12.5. The spaces around both names are dropped.
  const { treatmentTypeId } = await submit(
    { name: ' تاج ', amount: '١٢٫٥', currency: 'USD', unit: 'tooth', category_id: 'crowns' },
    { newCategory: { id: 'crowns', name: ' تيجان ' } },
  );
  expect((await services()).find(({ treatment_type_id }) => treatment_type_id === treatmentTypeId)).toMatchObject({
    display_name: 'تاج',
    treatment_type_name: 'تاج',
    category_name: 'تيجان',
    amount: 12.5,
    unit: 'tooth',
    archived: 0,
  });
});

it('stores no new category that is not the chosen one, and no unit without a whole price', async () => {
  // The chosen id 'other' differs from the new category's 'crowns', so insertPendingCategory
  // returns early. The amount has no currency, so the price isn't whole and the unit becomes null.
  await submit(
    { name: 'تاج', amount: 5, unit: 'tooth', category_id: 'other' },
    { newCategory: { id: 'crowns', name: 'تيجان' } },
  );
  expect(await countOf('treatment_type_categories')).toBe(0);
  expect((await services()).find(({ display_name }) => display_name === 'تاج')?.unit).toBe(null);
});

it('stores the price of a shared service in the clinic’s only row for it, and never changes the service', async () => {
  await submit({ name: 'تقليح وتلميع', amount: 20, currency: 'USD' }, EDITED);
  // The form was opened before the first price arrived from another device.
  await submit({ name: 'تقليح وتلميع', amount: 25, currency: 'USD' }, EDITED);
  expect(await countOf('treatment_type_organization_customizations')).toBe(1);
  // The new name went to the clinic's customization, while the row in treatment_types kept the old
  // one.
  expect(await shared()).toMatchObject({ display_name: 'تقليح وتلميع', treatment_type_name: 'تقليح', amount: 25 });
});

it('empties columns for null, and keeps missing ones', async () => {
  await submit({ name: 'تقليح', description: 'جلستان', amount: 20, currency: 'USD' }, EDITED);
  // Null empties the amount, but currency is missing from the values and so stays USD.
  await submit({ amount: null }, EDITED);
  expect(await shared()).toMatchObject({ description: 'جلستان', amount: null, currency: 'USD' });
  await submit({ description: null }, EDITED);
  expect(await shared()).toMatchObject({ name: 'تقليح', description: null });
});

it('keeps what a colleague changed while the form was open', async () => {
  const opened = { name: 'تقليح', description: null, amount: 20, currency: 'USD', unit: null, category_id: null };
  await submit(opened, EDITED);
  await submit({ ...opened, amount: 30, unit: 'tooth' }, EDITED);
  // This form still holds the price it was opened with: 20, USD and no unit. All three equal the
  // opened values, so changesOf drops them and writes only the description; the colleague's 30 per
  // tooth survives.
  await submit({ ...opened, description: 'جلستان' }, { initialValues: { treatment_type_id: 'shared', ...opened } });
  expect(await shared()).toMatchObject({ description: 'جلستان', amount: 30, unit: 'tooth' });
});

it('archives a service without giving it a price, and keeps it archived when it is edited', async () => {
  await setServiceArchived(database.db, { organizationId, serviceId: 'shared', isArchived: true });
  expect(await shared()).toMatchObject({ display_name: 'تقليح', archived: 1, amount: null, currency: null });
  // The form has no archived column, so saving a price leaves that flag at 1.
  await submit({ name: 'تقليح', amount: 20, currency: 'USD' }, EDITED);
  expect(await shared()).toMatchObject({ archived: 1 });
  await setServiceArchived(database.db, { organizationId, serviceId: 'shared', isArchived: false });
  expect(await shared()).toMatchObject({ archived: 0, amount: 20 });
  expect(await countOf('treatment_type_organization_customizations')).toBe(1);
});

it('refuses a name that another service has, for new and renamed ones, and lets both be edited that have one already', async () => {
  const taken = 'توجد خدمة بهذا الاسم';
  const { treatmentTypeId: crown } = await submit({ name: 'تاج', amount: 10, currency: 'USD' });
  // Carries the opened name as well, because refuseTakenName skips its check when the name hasn't
  // changed.
  const editing = (name: string) => ({ initialValues: { treatment_type_id: crown, name } });
  // The trailing space makes no difference, since names are compared after tidyLine.
  await expect(submit({ name: 'تاج ', amount: 99, currency: 'USD' })).rejects.toThrow(taken);
  await expect(submit({ name: 'تقليح' }, editing('تاج'))).rejects.toThrow(taken);
  await submit({ name: 'تاج', amount: 12, currency: 'USD' }, editing('تاج'));
  expect((await services()).map(({ display_name, amount }) => [display_name, amount])).toEqual([
    ['تقليح', null],
    ['تاج', 12],
  ]);

  // Once every other service with the name is archived, the error says so and mentions
  // unarchiving.
  await setServiceArchived(database.db, { organizationId, serviceId: crown, isArchived: true });
  await expect(submit({ name: 'تاج' })).rejects.toThrow(/مؤرشفة/);
  // Inserted directly, past the name check, as if another offline device had added the same name.
  // Saving the first service under its unchanged name must still succeed.
  await database.insert('treatment_types', { id: 'offline', name: 'تاج', organization_id: organizationId });
  await submit({ name: 'تاج', amount: 15 }, editing('تاج'));
});

it('takes the name of a service that all clinics share where the clinic doesn’t offer those', async () => {
  // With the setting at 0, the shared service is left out of the services that refuseTakenName
  // compares, so its name is free. The test passes if the submit doesn't throw.
  await database.insert('organizations', { id: organizationId, show_public_treatment_types: 0 });
  await submit({ name: 'تقليح' });
});
