import { useValue } from '@legendapp/state/react';
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { toWeeklyHours } from '#/records/schedules/weeklyHours';
import { createBuildClinicHoursQuery, inOrgMemberSchedulesQuery } from '#/records/schedules/workScheduleQueries';
import { workSchedule$, workScheduleMember$ } from './calendarHours';
import { buildWorkScheduleState, intersectWithMember } from './workSchedule';

type Member = {
  /** The id of the membership. */
  id: string;
  userId: string | null;
  /** Null while it loads; until then the hours are labelled as the clinic's. */
  name: string | null;
};

/** Publishes the clinic's working hours for the calendar, or those of one member in it. */
export const usePublishWorkSchedule = (organizationId: string | null, member: Member | null) => {
  const { data: clinicHours, isLoading } = useLiveQuery(
    organizationId ? createBuildClinicHoursQuery(organizationId) : skipToken,
    'calendar:clinic-hours',
  );
  const { data: memberHours } = useLiveQuery(
    organizationId && member ? inOrgMemberSchedulesQuery(organizationId) : skipToken,
    'calendar:member-hours',
  );
  const { id, userId = null, name } = member ?? {};

  const schedule = useMemo(() => {
    const own = memberHours?.filter(({ member_id }) => member_id === id);
    return intersectWithMember(
      buildWorkScheduleState((clinicHours ?? []).map(toWeeklyHours)),
      buildWorkScheduleState((own ?? []).map(toWeeklyHours)),
    );
  }, [clinicHours, memberHours, id]);
  // Before painting, since the shown days and hours depend on it.
  useLayoutEffect(() => workSchedule$.set(schedule), [schedule]);
  const isPublished = useValue(() => workSchedule$.get() === schedule);
  useEffect(() => workScheduleMember$.set(name ? { userId, name } : null), [userId, name]);

  /** False while the clinic's hours load: until then it would look always open. */
  return { ready: !isLoading && isPublished };
};
