import type { AppRouter } from '@quorvelane/server/router';
import { useInfiniteQuery } from '@tanstack/react-query';
import type { inferRouterOutputs } from '@trpc/server';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { UserFacingError } from '#/utils/UserFacingError';

export type ReminderSendsPage = inferRouterOutputs<AppRouter>['appointmentReminders']['opsView'];
/** One message to a patient, or the reason why there was none. */
export type ReminderSend = ReminderSendsPage['rows'][number];

const PAGE_SIZE = 50;

/** The messages to the clinic's patients, latest first. They aren't synced, but read page by page from the server. */
export const useReminderSends = () => {
  const { organizationId } = useNullableOrganization();
  return useInfiniteQuery({
    queryKey: ['reminder-sends', organizationId],
    queryFn: ({ pageParam: cursor, signal }) => {
      if (!organizationId) throw new UserFacingError('لا توجد عيادة محددة');
      return trpc.appointmentReminders.opsView.query({ organizationId, cursor, pageSize: PAGE_SIZE }, { signal });
    },
    initialPageParam: 0,
    getNextPageParam: ({ nextPage }: ReminderSendsPage) => nextPage,
    // One retry, then the error is shown; unanswered queries are repeated once there is a connection.
    retry: 1,
    enabled: organizationId !== null,
    subscribed: useIsFocused(),
  });
};

/** Whether messages reach patients from this server at all. Until it has said so, they are thought to. */
export const useReachesPatients = (): boolean => useReminderSends().data?.pages[0]?.isSending !== false;
