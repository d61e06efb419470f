import { useValue } from '@legendapp/state/react';
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { toWeeklyHours } from '#/records/schedules/weeklyHours';
import { createBuildClinicHoursQuery, inOrgMemberSchedulesQuery } from '#/records/schedules/workScheduleQueries';
import { workSchedule$, workScheduleMember$ } from './calendarHours';
import { buildWorkScheduleState, intersectWithMember } from './workSchedule';

type Member = {
  /** Of the membership. */
  id: string;
  userId: string | null;
  /** Null while it is read; until then the hours are called the clinic's. */
  name: string | null;
};

/** Shows the clinic's hours in the calendar, or those of one member in it. */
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
  // Before anything is painted: the days and hours that are shown follow from it.
  useLayoutEffect(() => workSchedule$.set(schedule), [schedule]);
  const isPublished = useValue(() => workSchedule$.get() === schedule);
  useEffect(() => workScheduleMember$.set(name ? { userId, name } : null), [userId, name]);

  /** False while the clinic's hours are read: until then it looks as if it were always open. */
  return { ready: !isLoading && isPublished };
};
