/*
 * Wraps the server calls for accepting, redeeming and rejecting, and turns what they return or
 * throw into a `JoinOutcome`. After an answer that went through, the list of invitations is marked
 * stale before the event is tracked; failures are logged. The three functions are memoized
 * together, so they keep their identity while the query client, the list and the tracker do.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useMemo } from 'react';
import { trpc } from '#/library/api/trpc';
import { createLogger } from '#/library/logging/createLogger';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { useTracking } from '#/library/tracking/useTracking';
import { classify, classifyContactFailure, contactAcceptResult, type JoinOutcome } from './joinOutcome';

const logger = createLogger('JoinOrganization');

/** Sends the user's answers. A failure is an outcome too: nothing here throws. */
export const useJoinOrganization = () => {
  const { trackEvent } = useTracking();
  const queries = useQueryClient();
  const { listForMe } = useTRPC().invite;
  return useMemo(() => {
    // `refetchType: 'none'` marks the list stale without fetching it, even where it is on screen,
    // so its rows don't change between one answer and the next. `useInviteAnswers` refetches it
    // itself when it is done.
    const markListStale = () => queries.invalidateQueries({ ...listForMe.queryFilter(), refetchType: 'none' });
    const trackJoined = (organizationId: string, inviteId: string | null) =>
      trackEvent('auth:joined_organization', { organizationId, inviteId, via: inviteId ? 'contact' : 'code' });

    return {
      acceptInvite: async (inviteId: string, organizationId: string): Promise<JoinOutcome> => {
        try {
          await trpc.invite.respond.mutate({ inviteId, action: 'accept' });
        } catch (error) {
          // An error needn't mean failure here: `contactAcceptResult` may give another status. The
          // list is then out of date too, so it is marked stale instead of logging an error.
          const outcome = contactAcceptResult(error, organizationId);
          if (outcome.status === 'failed') logger.error('Failed to accept invite', error);
          else await markListStale();
          return outcome;
        }
        await markListStale();
        trackEvent('team:invite_accepted', { inviteId });
        trackJoined(organizationId, inviteId);
        return { status: 'joined', organizationId };
      },

      redeemCode: async (code: string): Promise<JoinOutcome> => {
        try {
          const joined = await trpc.invite.redeemCode.mutate({ code });
          await markListStale();
          // A code for a clinic the user already belongs to also counts as joined, but isn't
          // tracked as a new join.
          if (!joined.alreadyMember) trackJoined(joined.organizationId, null);
          return { status: 'joined', ...joined };
        } catch (error) {
          logger.error('Failed to redeem invite code', error);
          return classify(error);
        }
      },

      rejectByInviteId: async (inviteId: string): Promise<JoinOutcome> => {
        try {
          await trpc.invite.respond.mutate({ inviteId, action: 'reject' });
          await markListStale();
          trackEvent('team:invite_rejected', { inviteId });
          return { status: 'declined' };
        } catch (error) {
          logger.error('Failed to reject invite', error);
          return classifyContactFailure(error);
        }
      },
    };
  }, [queries, listForMe, trackEvent]);
};
