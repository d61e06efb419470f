/*
 * Turns the calendar's filters into the ids that its query compares: members for tasks and blocked
 * times, users and calendars for external events. A role can only be resolved through the list of
 * members, so that list is queried when a role is among the filters and skipped otherwise. The
 * scopes are built anew on each render and then exchanged for the previous object if their text is
 * equal.
 */
import { parseRoles } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useStableValue } from '#/library/permissions/useStableValue';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { resolveTaskScope } from '#/records/tasks/filters/taskScope';
import { selectionToScopeList } from '../externalCalendars/calendarSelections';
import { BLOCKED_ROLE_PREFIX, resolveBlockedPeriodsScope } from './blockedPeriods';
import { type AppointmentFilters, taskAssigneeFiltersOf } from './calendarFilters';
import type { CalendarScopes } from './calendarScopes';

/** Resolves the filters into members and users. Returns the same object as long as the result is equal. */
export const useCalendarScopes = (filters: AppointmentFilters): CalendarScopes => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const viewerMembershipId = usePermissionChecker()?.memberId;

  // Only roles need the clinic's members. Without them, the calendar has no other query to wait for than its own.
  const hasRoles =
    Boolean(filters.taskRoles?.length) || filters.blockedPeriods.some((key) => key.startsWith(BLOCKED_ROLE_PREFIX));
  // Keeps one builder per organization, so that a render alone doesn't hand `useLiveQuery` a new
  // function.
  const build = useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(hasRoles ? build : skipToken, 'organization:members');

  // While the query is skipped or has no result, this is an empty list, so both resolvers below
  // can run on every render.
  const members = (data ?? []).map(({ id, roles }) => ({ id, roles: parseRoles(roles) }));
  const taskScope = resolveTaskScope(taskAssigneeFiltersOf(filters), viewerMembershipId, members);
  // `hidden` is needed because an empty `ids` alone doesn't mean "no tasks": without `hidden` it
  // leaves the tasks unrestricted.
  const scopes: CalendarScopes = {
    taskScope: filters.tasks === 'none' ? { hidden: true, ids: [], includeUnassigned: false } : taskScope,
    blockedScope: resolveBlockedPeriodsScope(filters.blockedPeriods, members),
    calendarScope: {
      viewerUserId: userId,
      own: selectionToScopeList(filters.ownCalendars),
      members: selectionToScopeList(filters.memberCalendars),
    },
  };
  // The JSON text decides about equality, so scopes may hold only what JSON can write. A `Set`
  // would become `{}`, and changes to it would go unnoticed.
  return useStableValue(JSON.stringify(scopes), scopes);
};
