/*
 * Gathers the members, the clinic's hours and the members' own hours, and turns them into a
 * function that lists the doctors of any day column. What holds for every day, such as names and
 * weekly hours, is worked out once when the data changes. The returned function then only picks
 * the weekday's hours and hands the page's items to `doctorsOfDay`, which decides who is listed
 * and when they are busy.
 */
import { useMemo } from 'react';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';
import { sortMembers } from '#/library/user/sortMembers';
import { useUser } from '#/library/user/userContext';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import { toWeeklyHours } from '#/records/schedules/weeklyHours';
import { createBuildClinicHoursQuery, inOrgMemberSchedulesQuery } from '#/records/schedules/workScheduleQueries';
import { getFullName } from '#/utils/getFullName';
import { type AppointmentFilters, hidesBusyTimes } from '../filters/calendarFilters';
import { buildWorkScheduleState, intersectWithMember, type WorkScheduleState } from '../workHours/workSchedule';
import { doctorsOfDay, type Minutes } from './doctorsOfDay';

const ALL_DAY: readonly Minutes[] = [[0, MINUTES_OF_DAY]];

/**
 * A clinic without any schedule counts as open all day, while a weekday missing from an existing
 * schedule counts as a day off.
 */
const worksOn = ({ hasSchedule, byDay }: WorkScheduleState, weekday: number): readonly Minutes[] =>
  hasSchedule ? (byDay[weekday] ?? []).map(({ start, end }) => [start, end]) : ALL_DAY;

type Member = { roles: readonly string[]; disabled_at: string | null };
/**
 * A disabled member keeps their roles, so the role alone doesn't tell who still works here.
 */
const isDoctor = ({ roles, disabled_at }: Member) => roles.includes('doctor') && !disabled_at;

/**
 * Returns a function that lists the doctors of a page's day; null while the members load.
 *
 *     const doctorsOn = useDoctorsOfDay(filters);
 *     doctorsOn?.(page, column)
 */
export const useDoctorsOfDay = (filters: AppointmentFilters) => {
  const { assignedOrganizationMemberIds: chosenIds } = filters;
  const isFiltered = hidesBusyTimes(filters);
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  // Without this right, the list shrinks to the viewer, whose colleagues' hours and names then
  // stay out of the result too.
  const canSeeOthers = useCan({ on: 'non_own_appointments', action: 'read_basic' }).ok;
  const { data: members } = useLiveQuery(createBuildOrganizationMembersQuery(organizationId), 'organization:members');
  const { data: clinicHours } = useLiveQuery(createBuildClinicHoursQuery(organizationId), 'calendar:clinic-hours');
  const hasOwnHours = useIsMemberSchedulesEnabled();
  // The query is skipped while the feature is off, so `ownHours` may only be waited for when
  // `hasOwnHours` is true. Otherwise the result would stay null.
  const { data: ownHours } = useLiveQuery(
    hasOwnHours ? inOrgMemberSchedulesQuery(organizationId) : skipToken,
    'calendar:member-hours',
  );
  // The function must stay the same while its inputs do: `useDoctorLanes` keeps its finished pages
  // for as long as it gets the same function.
  return useMemo(() => {
    if (!members || !clinicHours || (hasOwnHours && !ownHours)) return null;
    const clinic = buildWorkScheduleState(clinicHours.map(toWeeklyHours));
    const shown = sortMembers(members, userId).filter(({ user_id }) => canSeeOthers || user_id === userId);
    // Members who are no doctors stay in the list, since an appointment can still make them appear
    // on a day.
    const people = shown.map((member) => {
      const name = getFullName(member) || '(بدون اسم)';
      // Only doctors among the shown members count as namesakes. A receptionist with the same
      // first name doesn't lengthen a doctor's label, and neither does a colleague whom the viewer
      // may not see.
      const isNamesake = shown.some(
        (other) => other !== member && isDoctor(other) && other.first_name === member.first_name,
      );
      const own = (ownHours ?? []).filter(({ member_id }) => member_id === member.id);
      return {
        memberId: member.id,
        userId: member.user_id,
        name,
        shortName: isNamesake ? name : (member.first_name ?? name),
        isDoctor: isDoctor(member),
        hours: intersectWithMember(clinic, buildWorkScheduleState(own.map(toWeeklyHours))),
      };
    });
    // `column` may lie outside the page: `useDoctorLanes` passes -1 and 1 for the days beside a
    // single day.
    return ({ axis, spans }: CalendarPage<CalendarItemMeta>, column: number) => {
      const weekday = axis.dateForColumn(column).getDay();
      return doctorsOfDay({
        spans,
        day: column,
        chosenIds,
        isFiltered,
        members: people.map(({ isDoctor, hours, ...person }) => ({
          ...person,
          works: isDoctor ? worksOn(hours, weekday) : [],
        })),
      });
    };
  }, [members, clinicHours, hasOwnHours, ownHours, userId, canSeeOthers, chosenIds, isFiltered]);
};
