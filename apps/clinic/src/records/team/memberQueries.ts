/*
 * Builds the Kysely queries about a clinic's members, joined with `user_profiles` where names are
 * needed. In the `createBuild…` functions, the first call fixes the clinic, users or options, and
 * the function it returns makes the query once it gets the database and, where needed, the helpers
 * and the typed text. These only describe a query; the two readers at the end also execute theirs.
 * Membership ids (`id`) and user ids (`user_id`) are different keys, and the joins lead from one
 * to the other.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { rememberBuilders } from '#/library/data/rememberBuilders';

type Db = Kysely<ClinicDatabase>;
/**
 * The builders below don't read the dialect, but they keep its place, since the helpers and the
 * typed text follow as third and fourth arguments.
 */
type Dialect = PowerSyncSystem['dialect'];

/**
 * Matches the typed text anywhere in either name: "ra" is bound as the parameter `%ra%`, not
 * pasted into the SQL. The parentheses keep the `or` together when other conditions are added with
 * `and`; without them, a matching last name alone would let in members of other clinics. The
 * columns are written as raw text, so the query must have joined `user_profiles` under that name.
 */
const isNamed = (typed: string) =>
  sql<boolean>`(user_profiles.first_name like ${`%${typed}%`} or user_profiles.last_name like ${`%${typed}%`})`;

/**
 * Starts a query that has no columns and no clinic yet, and doesn't look at `disabled_at`; each
 * caller adds what it needs. The column is written with its table, so that the condition stays
 * unambiguous after a join.
 */
const membersWithRole = (db: Db, { jsonArrayIncludes }: DbHelpers, role: 'owner' | 'doctor') =>
  db
    .selectFrom('user_organization_associations')
    .where(({ ref }) => jsonArrayIncludes(ref('user_organization_associations.roles'), role));

/** A clinic's owners, former ones included. */
export const createBuildOwnersQuery = (organizationId: string) => (db: Db, _dialect: Dialect, dbHelpers: DbHelpers) =>
  membersWithRole(db, dbHelpers, 'owner').selectAll().where('organization_id', '=', organizationId);

/** A clinic's current doctors. */
export const createBuildDoctorsQuery = (organizationId: string) => (db: Db, _dialect: Dialect, dbHelpers: DbHelpers) =>
  membersWithRole(db, dbHelpers, 'doctor')
    .select(['id', 'user_id', 'roles', 'created_at'])
    .where('organization_id', '=', organizationId)
    .where('disabled_at', 'is', null);

/** The number of a clinic's current members. */
export const createBuildOrgMemberCountQuery = rememberBuilders(
  (organizationId: string) => (db: Db) =>
    db
      .selectFrom('user_organization_associations')
      .where('organization_id', '=', organizationId)
      .where('disabled_at', 'is', null)
      .select((row) => row.fn.countAll<number>().as('member_count')),
);

/**
 * Takes user ids, unlike `readMemberNames`, which takes membership ids. No order is set and users
 * without a profile have no row, so match the rows by `user_id`, not by position.
 */
export const createBuildUserNamesQuery = (userIds: readonly string[]) => (db: Db) =>
  db.selectFrom('user_profiles').select(['user_id', 'first_name', 'last_name']).where('user_id', 'in', userIds);

/**
 * Without options, the list has the doctors only, both current and former. Each option changes one
 * condition of the query, so they can be combined freely.
 */
export type AssignedDoctorListOptions = {
  /** Leaves out former members, except `keepMembershipId`, to whom the record is already assigned. */
  excludeDisabled?: boolean;
  /**
   * Matters only together with `excludeDisabled`. It lifts just that condition: the kept member
   * must still pass those for role, clinic and typed text. With null, the comparison is never true
   * in SQL, so only current members remain.
   */
  keepMembershipId?: string | null;
  /** Includes members who are no doctors, for records other than treatments. */
  includeAllRoles?: boolean;
};

/** The doctors to whom a record can be assigned, by name. Without a clinic, those of all clinics on the device. */
export const createBuildAssignedDoctorListQuery =
  (
    organizationId: string | null,
    { excludeDisabled = false, keepMembershipId = null, includeAllRoles = false }: AssignedDoctorListOptions = {},
  ) =>
  (db: Db, _dialect: Dialect, dbHelpers: DbHelpers, typed = '') =>
    (includeAllRoles ? db.selectFrom('user_organization_associations') : membersWithRole(db, dbHelpers, 'doctor'))
      .innerJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
      .selectAll('user_organization_associations')
      .select(['user_organization_associations.id as key', 'user_profiles.first_name', 'user_profiles.last_name'])
      .$if(organizationId !== null, (query) =>
        query.where('user_organization_associations.organization_id', '=', organizationId),
      )
      .$if(excludeDisabled, (query) =>
        query.where((eb) =>
          eb.or([
            eb('user_organization_associations.disabled_at', 'is', null),
            eb('user_organization_associations.id', '=', keepMembershipId),
          ]),
        ),
      )
      .$if(typed !== '', (query) => query.where(isNamed(typed)))
      .orderBy('user_profiles.first_name')
      .orderBy('user_profiles.last_name')
      .orderBy('user_organization_associations.id');

/** The members to filter by, former ones included, because their records still exist. */
export const createBuildOrganizationMembersListQuery =
  (organizationId: string | null) =>
  (db: Db, _dialect: Dialect, _dbHelpers: DbHelpers, typed = '') =>
    db
      .selectFrom('user_organization_associations')
      .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
      .selectAll('user_organization_associations')
      .select(['user_organization_associations.id as key', 'user_profiles.first_name', 'user_profiles.last_name'])
      .where('user_organization_associations.user_id', 'is not', null)
      .$if(organizationId !== null, (query) =>
        query.where('user_organization_associations.organization_id', '=', organizationId),
      )
      .$if(typed !== '', (query) => query.where(isNamed(typed)))
      .groupBy(['user_profiles.id', 'user_organization_associations.id']);

/**
 * Finds people by membership id but returns their `user_id`. It filters by neither role, clinic
 * nor `disabled_at`, so former members are found too. Memberships without a profile are dropped by
 * the inner join, so there can be fewer rows than ids, in no set order.
 */
export const readMemberNames = (db: Db, ids: readonly string[]) =>
  db
    .selectFrom('user_organization_associations')
    .innerJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
    .select(['user_profiles.user_id', 'user_profiles.first_name', 'user_profiles.last_name'])
    .where('user_organization_associations.id', 'in', ids)
    .execute();

/** The name of a single member, such as a selected one who is no longer a doctor. */
export const readMemberName = async (db: Db, id: string) => (await readMemberNames(db, [id]))[0];
