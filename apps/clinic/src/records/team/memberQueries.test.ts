/*
 * Runs the member queries against a real test database that is filled anew before each test. The
 * queries differ in whether they include former members, members without a profile and other
 * roles, and the members below are chosen so that each of these differences changes a result.
 */
import { beforeEach, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  type AssignedDoctorListOptions,
  createBuildAssignedDoctorListQuery,
  createBuildDoctorsQuery,
  createBuildOrganizationMembersListQuery,
  createBuildOwnersQuery,
} from './memberQueries';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  ({ db } = await openTestDatabase());
  // The id serves as membership id, user id and first name at once, so an expected list of ids can
  // also be read as a list of first names.
  const add = async (id: string, roles: string[], { clinic = 'noor', last_name = '', left = false } = {}) => {
    await db
      .insertInto('user_organization_associations')
      .values({
        id,
        user_id: id,
        organization_id: clinic,
        roles: JSON.stringify(roles),
        disabled_at: left ? '2026-01-01T00:00:00.000Z' : null,
      } as never)
      .execute();
    // Without a last name no profile is stored at all, which is how "unprofiled" comes about.
    if (last_name) {
      await db
        .insertInto('user_profiles')
        .values({ id, user_id: id, first_name: id, last_name } as never)
        .execute();
    }
  };
  await add('rana', ['owner', 'doctor'], { last_name: 'الحلبي' });
  await add('adam', ['doctor'], { last_name: 'حلاق' });
  await add('zain', ['doctor'], { last_name: 'الحلبي', left: true });
  await add('omar', ['owner', 'doctor'], { last_name: 'درويش', left: true });
  // Huda shares her last name with Rana and Zain but isn't a doctor, so a search for it must find
  // her among the members and not among the doctors.
  await add('huda', ['assistant', 'admin'], { last_name: 'الحلبي' });
  await add('unprofiled', ['doctor']);
  await add('elsewhere', ['doctor'], { last_name: 'الحلبي', clinic: 'amal' });
});

/**
 * The description, the arguments of the query, and the expected keys in their order.
 */
type Case = [string, { clinic?: string | null; typed?: string } & AssignedDoctorListOptions, string[]];
it.each<Case>([
  ['all doctors with a profile, former ones too', { keepMembershipId: 'zain' }, ['adam', 'omar', 'rana', 'zain']],
  [
    'no former doctor but the one to keep',
    { excludeDisabled: true, keepMembershipId: 'zain' },
    ['adam', 'rana', 'zain'],
  ],
  ['no former doctor at all', { excludeDisabled: true }, ['adam', 'rana']],
  ['doctors with the search text in their first or last name', { typed: 'حلب' }, ['rana', 'zain']],
  ['nobody by first and last name together', { typed: 'rana الحلبي' }, []],
  [
    'the doctors of all clinics when none is open',
    { clinic: null, excludeDisabled: true },
    ['adam', 'elsewhere', 'rana'],
  ],
])('offers %s', async (_case, { clinic = 'noor', typed, ...options }, expected) => {
  // The default applies only to an undefined clinic, so a null one reaches the query and stands
  // for no open clinic. The keys aren't sorted here, unlike in the tests below, so the order of
  // the query is checked as well.
  const doctors = await createBuildAssignedDoctorListQuery(clinic, options)(db, 'sqlite3', dbHelpers, typed).execute();
  expect(doctors.map(({ key }) => key)).toEqual(expected);
});

it('lists the owners, former ones too', async () => {
  const owners = await createBuildOwnersQuery('noor')(db, 'sqlite3', dbHelpers).execute();
  expect(owners.map(({ id }) => id).sort()).toEqual(['omar', 'rana']);
});

// "unprofiled" is listed here although the picker's query above leaves such doctors out. Zain and
// Omar are missing because they have left.
it('lists the current doctors, also without a profile', async () => {
  const doctors = await createBuildDoctorsQuery('noor')(db, 'sqlite3', dbHelpers).execute();
  expect(doctors.map(({ id }) => id).sort()).toEqual(['adam', 'rana', 'unprofiled']);
});

it('lists current and former members, but nobody who was only invited', async () => {
  // An invitation that nobody has accepted is a membership without a user id.
  await db
    .insertInto('user_organization_associations')
    .values({ id: 'invited', organization_id: 'noor' } as never)
    .execute();
  const idsOf = async (typed?: string) => {
    const members = await createBuildOrganizationMembersListQuery('noor')(db, 'sqlite3', dbHelpers, typed).execute();
    return members.map(({ key }) => key).sort();
  };
  expect(await idsOf()).toEqual(['adam', 'huda', 'omar', 'rana', 'unprofiled', 'zain']);
  // "حلب" is part of "الحلبي" but not of Adam's "حلاق", so three members remain, among them Zain,
  // who has left.
  expect(await idsOf('حلب')).toEqual(['huda', 'rana', 'zain']);
});
