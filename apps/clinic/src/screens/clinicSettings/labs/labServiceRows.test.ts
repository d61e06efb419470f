/*
 * Runs the real query for a lab's services against a test database and checks the list rows made
 * from its result. The two are tested together because the order within a category comes from the
 * query, while the headers come from `toLabServiceRows`.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createBuildLabServicesQuery } from '#/records/labs/services/createBuildLabServicesQuery';
import { openTestDatabase } from '#test/openTestDatabase';
import { toLabServiceRows } from './labServiceRows';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

it('lists a lab’s services by category, archived ones last in each', async () => {
  const insert = (table: 'lab_services' | 'lab_service_categories', rows: object[]) =>
    database.db
      .insertInto(table)
      .values(rows as never)
      .execute();
  // Two categories share a name on purpose: their services are expected below a single header,
  // with emax next to zircon.
  await insert('lab_service_categories', [
    { id: 'crowns', name: 'تيجان' },
    { id: 'more-crowns', name: 'تيجان' },
    { id: 'dentures', name: 'أجهزة' },
  ]);
  // The name doubles as the ID, so names must differ within the test.
  const service = (name: string, category_id: string | null, archived_at: string | null = null, lab_id = 'noor') => ({
    id: name,
    lab_id,
    name,
    category_id,
    archived_at,
  });
  // The rows are inserted out of the expected order, so that insertion order can't make the test
  // pass. The service of the other lab must not appear.
  await insert('lab_services', [
    service('loose', null),
    service('late', 'crowns', '2026-02-01'),
    service('early', 'crowns', '2026-01-01'),
    service('zircon', 'crowns'),
    service('acryl', 'dentures'),
    service('emax', 'more-crowns'),
    service('foreign', 'crowns', null, 'other'),
  ]);
  const rows = toLabServiceRows(await createBuildLabServicesQuery('noor')(database.db).execute());
  expect(rows.map((row) => (row.type === 'header' ? `# ${row.categoryName}` : row.name))).toEqual([
    '# أجهزة',
    'acryl',
    '# تيجان',
    'emax',
    'zircon',
    'early',
    'late',
    '# غير مصنفة',
    'loose',
  ]);
});
