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

/** What was sent to the clinic's patients, latest first. No device keeps it: it is asked of the server page by page. */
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
    // Then it says what is missing: whatever got no answer is asked again by itself.
    retry: 1,
    enabled: organizationId !== null,
    subscribed: useIsFocused(),
  });
};
