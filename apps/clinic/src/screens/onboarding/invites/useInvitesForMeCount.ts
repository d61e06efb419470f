/*
 * Counts the clinics inviting the user from the server's list and the user's organizations, and
 * has that list fetched anew when the live query of pending invitations changes. With `isWanted`
 * false, this hook doesn't fetch the list, both effects do nothing and the count is 0.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { router, usePathname } from 'expo-router';
import type { Kysely } from 'kysely';
import { useEffect, useRef } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { takeInviteVisit } from '#/library/user/inviteVisit';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { countClinicsInviting } from './countClinicsInviting';

const FRESH_FOR_MS = 60_000;

const buildPendingInvitesQuery = (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('user_organization_invites').where('status', '=', 'pending').orderBy('id').select('id');

/** How many clinics invite the user. Also leads users back to their invitation if they had to sign in first. */
export const useInvitesForMeCount = (isWanted: boolean) => {
  const { listForMe } = useTRPC().invite;
  const queries = useQueryClient();
  const isElsewhere = usePathname() !== '/';
  const { allOrganizations } = useNullableOrganization();
  const { data: invites } = useQuery(listForMe.queryOptions(undefined, { enabled: isWanted, staleTime: FRESH_FOR_MS }));

  const { data: pending } = useLiveQuery(buildPendingInvitesQuery, 'user:pending-invites');
  // The query orders by id, so the same set gives the same string. Undefined until the rows are
  // there, unlike an empty set.
  const ids = pending?.map(({ id }) => id).join(',');
  const knownIds = useRef<string>(undefined);
  useEffect(() => {
    if (!isWanted || ids === undefined) return;
    // The first ids are only remembered. A later change, such as from "a" to "a,b", makes the list
    // stale before its minute of freshness is over.
    if (knownIds.current !== undefined && knownIds.current !== ids) {
      void queries.invalidateQueries(listForMe.queryFilter());
    }
    knownIds.current = ids;
  }, [isWanted, ids, queries, listForMe]);

  // The visit is taken last, so it isn't used up while the user is still on the root path or the
  // hook isn't wanted.
  useEffect(() => {
    // The invitation's page may still be open beneath this one.
    if (isWanted && isElsewhere && takeInviteVisit()) router.dismissTo('/invite');
  }, [isWanted, isElsewhere]);

  return isWanted ? countClinicsInviting(invites, allOrganizations) : 0;
};
