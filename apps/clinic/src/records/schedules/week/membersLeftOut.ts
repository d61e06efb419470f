import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { Interval } from '../interval';
import { intersectIntervals, subtractIntervals } from '../intervals';
import { toWeeklyHours } from '../weeklyHours';
import { readWorkPeriods, WEEKDAY_NAMES } from '../workPeriods';
import type { ScheduleSubject, SchedulesFormValues } from './scheduleWeek';
import { weekToRows } from './weekRows';

/** A member with hours of their own at which the clinic is no longer open. */
export type LeftOutMember = {
  memberId: string;
  /** Whether the clinic is closed at all of these hours, so that no time is suggested any more. */
  isShutOut: boolean;
};

/** A week's periods, in minutes since its first midnight. */
const workingTime = (week: ScheduleSubject | undefined): Interval[] =>
  readWorkPeriods(week ? weekToRows(week).map(toWeeklyHours) : []).map(({ weekday, start, end }) => ({
    start: weekday * MINUTES_OF_DAY + start,
    end: weekday * MINUTES_OF_DAY + end,
  }));

/** A clinic without hours is always open. */
const openTime = ({ subjects }: SchedulesFormValues) => {
  const hours = workingTime(subjects.find(({ memberId }) => memberId === null));
  return hours.length > 0 ? hours : [{ start: 0, end: WEEKDAY_NAMES.length * MINUTES_OF_DAY }];
};

/** The members whose own hours no longer fit into the clinic's, since these were changed. */
export const membersLeftOut = (stored: SchedulesFormValues, values: SchedulesFormValues): LeftOutMember[] => {
  const [before, after] = [openTime(stored), openTime(values)];
  return values.subjects.flatMap((subject) => {
    const { memberId } = subject;
    const own = memberId ? workingTime(subject) : [];
    const lost = subtractIntervals(intersectIntervals(own, before), after);
    return memberId && lost.length > 0 ? { memberId, isShutOut: intersectIntervals(own, after).length === 0 } : [];
  });
};
