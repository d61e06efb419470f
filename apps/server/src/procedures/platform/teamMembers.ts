/*
 * Lets operators find clinics, see a clinic's members, and disable or enable a membership. Both
 * clinic searches stay within the caller's own `clinics` and share one answer shape. The member
 * list and the switch skip removed memberships alike, so what is not listed as removed cannot be
 * switched either. A switch and its history entry are stored in one transaction.
 */
import { parseRoles } from '@quorvelane/domain/permissions';
import type { ClinicHit, ClinicMember } from '@quorvelane/superadmin-db/answers';
import { z } from 'zod';
import { findClinics, newestClinics } from '../../operators/findClinics.ts';
import { readPeople } from '../../operators/findPeople.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { isOwner } from '../../team/owners.ts';
import { removedMembershipsOf } from '../../team/removedMemberships.ts';
import { setMemberDisabled } from '../../team/setMemberDisabled.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

type Clinics = { data: ({ orgId: string } & Omit<ClinicHit, 'id'>)[] };
/**
 * Renames `id` to `orgId` and keeps the rest: `{ id: 'a', name: 'x' }` becomes `{ orgId: 'a',
 * name: 'x' }`.
 */
const answer = (clinics: ClinicHit[]): Clinics => ({
  data: clinics.map(({ id, ...clinic }) => ({ orgId: id, ...clinic })),
});

export const teamMembersRouter = router({
  listClinics: operator('teamMembers.listClinics')
    .input(z.object({}))
    .query(({ ctx: { services, operator: caller } }) => answer(newestClinics(services.store, caller.clinics))),

  searchClinics: operator('teamMembers.searchClinics')
    .input(z.object({ term: z.string().max(200) }))
    .query(({ ctx: { services, operator: caller }, input: { term } }) => {
      const { checker, clinics } = caller;
      // Callers whose `clinics.ids` is not null may search by clinic name without the permission;
      // with null they need it. Searching by the names of people takes its own permission in
      // either case.
      const byName = clinics.ids !== null || checker.can({ on: 'organizations', action: 'search_by_name' });
      const byNameOfPeople = checker.can({ on: 'users', action: 'search_by_name' });
      return answer(findClinics(services.store, clinics, term, { byName, by: 'members', byNameOfPeople }));
    }),

  listMembers: operator('teamMembers.listMembers')
    .input(z.object({ orgId: z.uuid() }))
    .query(({ ctx: { services }, input: { orgId } }): { data: ClinicMember[] } => {
      const { rows, store } = services;
      // Oldest membership first. The times are ISO strings, so comparing them as text gives their
      // order in time, and `String` keeps a missing one from throwing.
      const memberships = rows
        .find('user_organization_associations', { organization_id: orgId })
        .filter((membership) => !removedMembershipsOf(store).has(membership))
        .sort((one, other) => String(one.created_at).localeCompare(String(other.created_at)));
      // Without members who have deleted their account: their rows only stay for the clinic's own records.
      const people = new Map(
        readPeople(
          store,
          memberships.flatMap(({ user_id }) => user_id ?? []),
        ).map((person) => [person.userId, person]),
      );
      return {
        data: memberships.flatMap(({ id, user_id, roles, disabled_at }): ClinicMember[] => {
          // All people were read in one go above; this only looks them up, which keeps the order
          // of the memberships. A membership without a user finds nobody and is left out.
          const person = people.get(user_id ?? '');
          if (!person) return [];
          const { userId, firstName, lastName, email, phone } = person;
          return [
            {
              membershipId: id,
              userId,
              firstName,
              lastName,
              email,
              phone,
              roles: parseRoles(roles) as ClinicMember['roles'],
              disabled: disabled_at !== null,
            },
          ];
        }),
      };
    }),

  setMemberDisabled: operator('teamMembers.setMemberDisabled')
    .input(z.object({ orgId: z.uuid(), membershipId: z.uuid(), disabled: z.boolean() }))
    .mutation(({ ctx: { services, operator: caller }, input: { orgId, membershipId, disabled } }): void =>
      services.store.transaction(() => {
        const { rows, store } = services;
        // Both ids must fit, so a membership of another clinic is not found even if its id is
        // right.
        const [membership] = rows.find('user_organization_associations', { id: membershipId, organization_id: orgId });
        if (!membership?.user_id || removedMembershipsOf(store).has(membership)) throw new ApiError('NOT_FOUND');
        // Stands before the check for a change, so an owner's membership is refused even when the
        // request would change nothing.
        if (isOwner(membership)) throw new ApiError('FORBIDDEN', {}, 'لا تُعطَّل عضويّة مالك العيادة من هنا ولا تُفعَّل.');
        // Already as asked: with `disabled` true and `disabled_at` set, both sides are true, and
        // the call ends without a write or a history entry.
        if (disabled === (membership.disabled_at !== null)) return;
        setMemberDisabled(services, { userId: caller.userId, isOperator: true }, membership, disabled);
        // The target is the person, so the entry is found under their user id; clinic and
        // membership are in the details.
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'teamMembers.setMemberDisabled',
          target: membership.user_id,
          reason: null,
          details: { organizationId: orgId, membershipId, disabled },
        });
      }),
    ),
});
