/*
 * Joins the live membership query to `sortMembers` for the current viewer. It throws where no user
 * is signed in or no clinic is selected, since both context hooks do.
 */
import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { useOrganization } from './organizationContext';
import { createBuildOrganizationMembersQuery } from './queries';
import { sortMembers } from './sortMembers';
import { useUser } from './userContext';

/** The members of the selected clinic, disabled ones included. */
export const useOrganizationMembers = () => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { data } = useLiveSuspenseQuery(
    useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]),
    'organization:members',
  );
  // `sortMembers` builds a new array on every call; the memo keeps the same one until the rows or
  // the viewer change.
  return useMemo(() => sortMembers(data, userId), [data, userId]);
};
