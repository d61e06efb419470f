/*
 * Gives a callback that starts two queries ahead of their use: the clinic's members and their
 * permission overrides. The hook itself starts neither; that happens at each call.
 */
import { useCallback } from 'react';
import { useQueryStarter } from '#/library/data/liveQueries';
import { createBuildOrganizationPermissionOverridesQuery } from '#/library/permissions/createBuildOrganizationPermissionOverridesQuery';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';

/** Returns a function that preloads the list of the clinic's members. */
export const useTeamReader = () => {
  const startQuery = useQueryStarter();
  const { organizationId } = useNullableOrganization();
  return useCallback(() => {
    // There may be no current clinic, and then the call does nothing. The callback is renewed when
    // the clinic changes, so callers shouldn't hold on to an old one.
    if (!organizationId) return;
    startQuery(createBuildOrganizationMembersQuery(organizationId), 'organization:members');
    startQuery(createBuildOrganizationPermissionOverridesQuery(organizationId), 'organization:permission-overrides');
  }, [startQuery, organizationId]);
};
