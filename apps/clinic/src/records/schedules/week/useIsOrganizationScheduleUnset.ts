import { skipToken, useLiveQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildClinicHoursQuery } from '../workScheduleQueries';

/** Whether the clinic has no hours yet. False until the first download is complete, since they may still arrive. */
export const useIsOrganizationScheduleUnset = () => {
  const { organizationId } = useOrganization();
  const { isFirstSyncCompleted } = useSystemStatus();
  const { data, error } = useLiveQuery(
    isFirstSyncCompleted ? createBuildClinicHoursQuery(organizationId) : skipToken,
    'schedule:clinic-hours',
  );
  return !error && data?.length === 0;
};
