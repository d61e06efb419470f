/*
 * Turns the calendar's member filter into the id, user id and name of one doctor, looked up in a
 * live list of the organization's doctors.
 */
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import { createBuildAssignedDoctorListQuery } from '#/records/team/memberQueries';
import { getFullName } from '#/utils/getFullName';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { singleSelectedId } from '../filters/prefillFromFilters';

/** The doctor to whom the calendar is filtered, whose working hours it then shows. Null for none or several. */
export const useShownMember = ({ assignedOrganizationMemberIds }: AppointmentFilters) => {
  const { organizationId } = useOrganization();
  const chosenId = singleSelectedId(assignedOrganizationMemberIds);
  // With member schedules disabled the id is null even if one doctor is chosen, which also skips
  // the query below.
  const id = useIsMemberSchedulesEnabled() ? chosenId : null;
  const build = useMemo(() => createBuildAssignedDoctorListQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(id ? build : skipToken, 'organization:doctors');
  return useMemo(() => {
    if (!id) return null;
    // The id is returned even while the list is loading or lacks the doctor; only userId and name
    // are null then.
    const doctor = data?.find((one) => one.id === id);
    return { id, userId: doctor?.user_id ?? null, name: doctor ? getFullName(doctor) : null };
  }, [id, data]);
};
