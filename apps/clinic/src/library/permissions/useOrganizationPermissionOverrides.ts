/*
 * Groups the live override rows of the selected clinic into a map from user id to that user's
 * rows. The query is built again only when the clinic changes, and the map only when the rows do,
 * so the map can serve as a dependency elsewhere.
 */
import type { PermissionOverrideRow } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { useOrganization } from '../user/organizationContext';
import { createBuildOrganizationPermissionOverridesQuery } from './createBuildOrganizationPermissionOverridesQuery';

/** The overrides of the selected clinic's members, by user. */
export const useOrganizationPermissionOverrides = (): ReadonlyMap<string, readonly PermissionOverrideRow[]> => {
  const { organizationId } = useOrganization();
  const { data } = useLiveSuspenseQuery(
    useMemo(() => createBuildOrganizationPermissionOverridesQuery(organizationId), [organizationId]),
    'organization:permission-overrides',
  );
  return useMemo(() => {
    const byUser = new Map<string, PermissionOverrideRow[]>();
    for (const row of data) {
      // Rows without a user id are left out. A user's rows stay in the order in which the query
      // returned them.
      if (row.user_id) byUser.set(row.user_id, [...(byUser.get(row.user_id) ?? []), row]);
    }
    return byUser;
  }, [data]);
};
