/*
 * Lets operators search, list and read user accounts, and list the memberships that tie them to
 * organizations. Each procedure asks for its own permission through `operator`; inside, the caller
 * decides further, such as whether names may be searched and which organizations' memberships are
 * in sight. Accounts come from shared finders, while memberships pair a field map with an SQL text
 * whose column names must agree. Instants and roles are text in the rows and become dates and
 * parsed roles before they are answered.
 */
import { parseRoles } from '@quorvelane/domain/permissions';
import type { UserDetail, UserSummary } from '@quorvelane/superadmin-db/answers';
import type { UserMembershipDto } from '@quorvelane/superadmin-db/tables';
import { z } from 'zod';
import { factorsOf, phoneEndingOf } from '../../auth/secondFactors/factors.ts';
import { findPeople, newestPeople, readPeople } from '../../operators/findPeople.ts';
import { listInput, listRows } from '../../operators/listing.ts';
import { refusalsFor } from '../../operators/refusalsFor.ts';
import { isNotRemoved } from '../../team/removedMemberships.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

/**
 * Each name must also be a column that MEMBERSHIPS selects. `roles` is selected there but left out
 * here, so `listInput` is not told of it.
 */
const membershipFields = {
  id: 'text',
  user_id: 'text',
  organization_id: 'text',
  organization_name: 'text',
  disabled_at: 'instant',
  created_at: 'instant',
} as const;

/**
 * The inner join drops a membership whose organization has no row, and a null name becomes an
 * empty text. `isNotRemoved` is given the alias `a`, so renaming the alias here means renaming it
 * there too.
 */
const MEMBERSHIPS = `
  select a.id, a.user_id, a.organization_id, coalesce(o.name, '') as organization_name, a.roles, a.disabled_at,
    a.created_at
  from user_organization_associations a join organizations o on o.id = a.organization_id
  where ${isNotRemoved('a')}
`;

type MembershipRow = Omit<UserMembershipDto, 'roles' | 'disabled_at' | 'created_at'> & {
  roles: string | null;
  disabled_at: string | null;
  created_at: string;
};

const user = z.object({ userId: z.uuid() });

/** Accounts, as operators find and read them. */
export const foundUsersRouter = router({
  search: operator('users.search')
    .input(z.object({ term: z.string().max(200) }))
    .query(({ ctx: { services, operator: caller }, input }): { data: UserSummary[] } => {
      // Without this second permission the search still runs, only with `byName` false.
      const byName = caller.checker.can({ on: 'users', action: 'search_by_name' });
      return { data: findPeople(services.store, input.term, { byName }) };
    }),

  list: operator('users.list').query(({ ctx }): { data: UserSummary[] } => ({
    data: newestPeople(ctx.services.store),
  })),

  get: operator('users.get')
    .input(user)
    .query(({ ctx: { services, operator: caller }, input: { userId } }): UserDetail => {
      const account = services.accounts.findAccount({ id: userId });
      // Takes a list of ids, so `person` is undefined if nobody is found.
      const [person] = readPeople(services.store, [userId]);
      if (!account || !person) throw new ApiError('NOT_FOUND');
      const [preferences] = services.rows.find('user_preferences', { user_id: userId });
      // The check matters: `new Date(null)` would be the first instant of 1970, not an absent
      // date.
      const toDate = (instant: string | null) => (instant ? new Date(instant) : null);
      return {
        ...person,
        emailConfirmedAt: toDate(account.email_confirmed_at),
        phoneConfirmedAt: toDate(account.phone_confirmed_at),
        hasCompletedOnboarding: Boolean(preferences?.onboarding_completed),
        refusals: refusalsFor(services, caller, userId),
        codePhoneEndings: factorsOf(services.store)
          .list(userId)
          .flatMap((factor) => (factor.status === 'verified' ? (phoneEndingOf(factor) ?? []) : [])),
      };
    }),

  memberships: operator('users.memberships')
    .input(listInput(membershipFields))
    .query(({ ctx: { services, operator: caller }, input }) => {
      const { ids } = caller.clinics;
      // Without `ids` nothing is narrowed. An empty set of ids still adds the condition, with an
      // empty list, and so does not count as unlimited sight.
      const inSight = ids ? [{ field: 'organization_id', op: 'in' as const, value: [...ids] }] : [];
      const where = [...(input.where ?? []), ...inSight];
      // `where` comes after the spread, so that it replaces the caller's own conditions with the
      // joined ones.
      const rows = listRows<MembershipRow>(services.store, MEMBERSHIPS, { ...input, where });
      return {
        data: rows.map(
          ({ roles, disabled_at, created_at, ...row }): UserMembershipDto => ({
            ...row,
            roles: parseRoles(roles) as UserMembershipDto['roles'],
            disabled_at: disabled_at ? new Date(disabled_at) : null,
            created_at: new Date(created_at),
          }),
        ),
      };
    }),
});
