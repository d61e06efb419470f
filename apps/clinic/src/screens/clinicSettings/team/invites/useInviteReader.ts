import { useQueryStarter } from '#/library/data/liveQueries';
import {
  CLOSED_INVITES_PAGE_SIZE,
  createBuildClosedInvitesQuery,
  createBuildPendingInvitesQuery,
} from './inviteQueries';

/** Returns a function that preloads what the list of invitations shows first. */
export const useInviteReader = (organizationId: string | null) => {
  const startQuery = useQueryStarter();
  return () => {
    if (!organizationId) return;
    startQuery(createBuildPendingInvitesQuery(organizationId), 'team:pending-invites');
    startQuery(createBuildClosedInvitesQuery(organizationId, CLOSED_INVITES_PAGE_SIZE), 'team:closed-invites');
  };
};
