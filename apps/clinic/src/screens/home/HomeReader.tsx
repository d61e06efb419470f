import { useMemo } from 'react';
import { useToday } from '#/components/dates/useToday';
import { usePrefetchLiveQueries, useSystemStatus } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { useTaskReader } from '#/records/tasks/list/useTaskReader';
import { useIsMultiDoctorOrg } from '#/records/team/useIsMultiDoctorOrg';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { plainDateToDate } from '#/utils/plainDates';
import { createBuildDayQuery } from './appointments/createBuildDayQuery';
import { createBuildDuePaymentsQuery } from './due/createBuildDuePaymentsQuery';
import { createBuildMoneyByDayQuery } from './money/moneyByDayQueries';
import { useMoneyByDayCurrency } from './money/useMoneyByDayCurrency';
import { useThisMonth } from './money/useThisMonth';
import { createBuildCompletedCountQuery, createBuildTodosQuery } from './tasks/createBuildTodosQuery';

/**
 * Renders nothing: prefetches what the home page shows, while another tab is in front. In a large clinic the first
 * reading takes many times as long as any later one.
 */
export default function HomeReader() {
  // Rows that are prefetched during the first sync are incomplete, and the home page would open with them.
  return useSystemStatus().isFirstSyncCompleted ? <Reader /> : null;
}

function Reader() {
  const { organizationId } = useOrganization();
  const { timeZone } = useLocale();
  const taskReader = useTaskReader();
  const today = useToday();
  const { start, end } = useThisMonth();
  const { currency } = useMoneyByDayCurrency(start, end);
  // Read ahead as well, since today's appointments suspend for them.
  useToothNumberingSystem();
  useIsMultiDoctorOrg();
  usePrefetchLiveQueries(
    // biome-ignore lint/correctness/useExhaustiveDependencies: the day begins at this zone's midnight
    useMemo(
      () => [
        createBuildDayQuery(plainDateToDate(today), organizationId),
        createBuildTodosQuery(organizationId, taskReader),
        createBuildCompletedCountQuery(organizationId, taskReader),
        createBuildDuePaymentsQuery(organizationId),
      ],
      [today, timeZone, organizationId, taskReader],
    ),
  );
  usePrefetchLiveQueries(
    useMemo(
      () => (currency ? [createBuildMoneyByDayQuery(start, end, currency, organizationId)] : []),
      [start, end, currency, organizationId],
    ),
  );
  return null;
}
