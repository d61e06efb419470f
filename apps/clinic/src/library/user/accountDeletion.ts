import { MINUTE_MS } from '@quorvelane/domain/durations';
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { refusalCode } from '../api/refusalCode';
import { hasNothingToSend } from '../data/usersOnDevice';
import { signalAuthFailure } from '../session/state';
import { useTRPC } from '../signedIn/useTRPC';
import { persistedDevice$ } from '../storage/persisted';
import { useTracking } from '../tracking/useTracking';

/** How many days lie between a confirmed request and the deletion. */
export const ACCOUNT_DELETION_GRACE_DAYS = 30;
const POLL_MS = 10 * MINUTE_MS;
const MAX_RETRIES = 2;

type Schedule = { userId: string; date: string };

/** When an account of this device will be gone. It outlives the session, which ends with the account. */
export const lastKnownDeletionSchedule$ = persistedDevice$<Schedule | null>('lastKnownDeletionSchedule', null);

/** Whether the account is gone by now. Without a user it is asked for whoever was here last. */
export const deletionDateHasPassed = (userId?: string | null, now = Date.now()) => {
  const schedule = lastKnownDeletionSchedule$.peek();
  if (!schedule || (userId && schedule.userId !== userId)) return false;
  return Date.parse(schedule.date) <= now;
};

/**
 * Whether a session that has ended means that the account is gone. The deletion may have been cancelled on another
 * device: whoever still has something to send is asked to sign in again, as after any other ended session.
 */
export const mayForgetAccount = (userId?: string | null) => {
  const schedule = lastKnownDeletionSchedule$.peek();
  return schedule !== null && deletionDateHasPassed(userId) && hasNothingToSend(schedule.userId);
};

const isUnauthorized = (error: unknown) => refusalCode(error) === 'UNAUTHORIZED';

/** Whether the user's account is going to be deleted, and when. */
export const useAccountDeletionStatus = (userId: string) => {
  const query = useQuery(
    useTRPC().account.deletionStatus.queryOptions(undefined, {
      refetchInterval: ({ state }) => (state.data?.state === 'scheduled' ? POLL_MS : false),
      retry: (failures, error) => !isUnauthorized(error) && failures < MAX_RETRIES,
    }),
  );
  const { data, error } = query;
  useEffect(() => {
    if (data) lastKnownDeletionSchedule$.set(data.scheduledFor ? { userId, date: data.scheduledFor } : null);
  }, [data, userId]);
  useEffect(() => {
    if (isUnauthorized(error) && deletionDateHasPassed(userId)) signalAuthFailure();
  }, [error, userId]);
  return query;
};

export const useCancelAccountDeletion = () => {
  const { account } = useTRPC();
  const queries = useQueryClient();
  const { trackEvent } = useTracking();
  return useMutation(
    account.cancelDeletion.mutationOptions({
      networkMode: 'always',
      onSuccess: () => {
        trackEvent('account:deletion_cancelled');
        return queries.invalidateQueries(account.deletionStatus.queryFilter());
      },
    }),
  );
};
