/*
 * Runs a live query for the organizations whose `owner_user_id` is the given user, and turns the
 * rows into the shape that callers use.
 */
import { ORGANIZATIONS_QUERY_KEY } from '@quorvelane/superadmin-db/createSuperadminDb';
import { eq, useLiveQuery } from '@tanstack/react-db';
import { useMemo } from 'react';
import { useSuperadminDb } from '../frame/SuperadminDbContext';

export type OwnedOrganization = { orgId: string; name: string; createdAt: Date };

/** The clinics whose first owner this is, the newest first. */
export const useOwnedOrganizations = (userId: string) => {
  const { attempt, collections } = useSuperadminDb();
  const { data, isLoading } = useLiveQuery({
    queryKey: [...ORGANIZATIONS_QUERY_KEY, 'ownedBy', userId, attempt],
    // The sorting is done in the query, on the column `created_at`; the mapping below keeps that
    // order.
    query: (q) =>
      q
        .from({ organization: collections.organizations })
        .where(({ organization }) => eq(organization.owner_user_id, userId))
        .orderBy(({ organization }) => organization.created_at, 'desc'),
  });
  // Kept until `data` changes, so that other renders return the same array and don't set off
  // effects or memos that depend on it.
  const owned = useMemo(
    () => data.map(({ id, name, created_at }): OwnedOrganization => ({ orgId: id, name, createdAt: created_at })),
    [data],
  );
  return { organizations: owned, isLoading };
};
