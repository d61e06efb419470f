/*
 * Runs the membership queries against one test database that `beforeAll` fills and all tests
 * share. The rows are chosen so that each rule of order or filtering shows in the result. The
 * first test empties the roles of one membership and leaves them so, which the later tests don't
 * notice because they compare only user and member ids.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildOrganizationMembersQuery, createBuildOrganizationsQuery, getCurrentMemberId } from './queries';
import { sortMembers } from './sortMembers';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

/**
 * The array in the template string joins itself with commas, so `{ id, name }` becomes `(id,name)
 * VALUES (?,?)`. Values are bound, but table and column names go into the SQL as they are.
 */
const insert = (table: string, row: Record<string, string | null>) => {
  const names = Object.keys(row);
  return database.powersync.execute(
    `INSERT INTO ${table} (${names}) VALUES (${names.map(() => '?')})`,
    Object.values(row),
  );
};

beforeAll(async () => {
  database = await openTestDatabase();
  await insert('organizations', { id: 'noor', name: 'النور' });
  await insert('organizations', { id: 'yasmin', name: 'الياسمين' });
  // The id is built from both keys, and the tests rely on that: they update `rana-noor` and expect
  // `zain-noor`.
  const join = (
    user_id: string | null,
    organization_id: string,
    created_at: string,
    disabled_at: string | null = null,
  ) =>
    insert('user_organization_associations', {
      id: `${user_id}-${organization_id}`,
      user_id,
      organization_id,
      roles: '["doctor"]',
      created_at,
      disabled_at,
    });
  // Inserted before the older membership, so that sorting by `created_at` gives another order than
  // insertion does.
  await join('rana', 'yasmin', '2026-02-01');
  await join('rana', 'noor', '2026-01-01');
  // The oldest membership of all: without the filter on `disabled_at` it would head Rana's list,
  // with a null name because no such clinic is inserted.
  await join('rana', 'closed', '2025-01-01', '2026-01-01');
  await join('zain', 'noor', '2026-01-02', '2026-01-03');
  await join('nameless', 'noor', '2026-01-02');
  await join('adam', 'noor', '2026-01-02');
  // A membership without a user, which `sortMembers` has to drop.
  await join(null, 'noor', '2026-01-02');
  // The empty first name must count as none, just as a null would.
  for (const [user_id, first_name] of Object.entries({ rana: 'رنا', zain: 'زين', adam: 'آدم', nameless: '' })) {
    await insert('user_profiles', { id: `profile-${user_id}`, user_id, first_name });
  }
});
afterAll(() => database.powersync.close());

it('lists the clinics that a user works in by how long they have, whatever changes in them', async () => {
  const clinics = () => createBuildOrganizationsQuery('rana')(database.db).execute();
  const names = ['النور', 'الياسمين'];
  expect((await clinics()).map((row) => row.organization_name)).toEqual(names);
  await database.powersync.execute("UPDATE user_organization_associations SET roles = '[]' WHERE id = 'rana-noor'");
  expect((await clinics()).map((row) => row.organization_name)).toEqual(names);
});

it('lists the members with the viewer first and the nameless last, disabled ones included', async () => {
  const members = await createBuildOrganizationMembersQuery('noor')(database.db).execute();
  // The query orders by id descending, so this order is the work of `sortMembers`.
  expect(sortMembers(members, 'rana').map(({ user_id }) => user_id)).toEqual(['rana', 'adam', 'zain', 'nameless']);
});

it('finds the member id of a user, and none in a clinic of others', async () => {
  // Zain's membership in this clinic is disabled, yet the lookup must still find it.
  const idIn = (organizationId: string) => getCurrentMemberId(database.db, { userId: 'zain', organizationId });
  expect(await idIn('noor')).toBe('zain-noor');
  expect(await idIn('yasmin')).toBeNull();
});
