import type { Interval } from '#/records/schedules/interval';
import { intersectIntervals, subtractIntervals, toInterval } from '#/records/schedules/intervals';
import { dayAfter, dayBounds, localDayOf } from '#/records/schedules/openWindows';
import { prayerBlocksFor } from './rules';
import { isConsidered } from './schedulingConfig';
import type { SchedulingContext, SlotCandidate } from './schedulingContext';
import { takenTimesOf } from './takenTimes';

/** The days to search: some around an anchor day, or two weeks from the candidate's own. */
export type SearchWindow = { anchorDay?: string; daysBefore?: number; daysAfter?: number };

/** The interval to search: whole local days, without what is past. */
export const resolveRange = (
  candidate: SlotCandidate,
  { timeZone, now }: SchedulingContext,
  { anchorDay, daysBefore = 0, daysAfter = anchorDay ? 0 : 14 }: SearchWindow,
): Interval => {
  const anchor = dayBounds(anchorDay ?? localDayOf(candidate.startsAt, timeZone), timeZone).start;
  const dayAt = (days: number) => dayAfter(anchor, days, timeZone);
  return { start: Math.max(dayAt(-daysBefore).start, now), end: dayAt(daysAfter).end };
};

/** All times at which this patient, doctor or chair can't take an appointment, unsorted. */
export const buildBusy = (candidate: SlotCandidate, context: SchedulingContext, range: Interval): Interval[] => {
  const { doctorId, chairId } = candidate;
  const { considerations } = context;
  const taken = takenTimesOf(context);
  return [
    ...(isConsidered(considerations, 'patientAppointments') ? taken.othersOf('patientId', candidate) : []),
    ...(isConsidered(considerations, 'chairOccupancy') ? taken.othersOf('chairId', candidate) : []),
    ...taken.othersOf('doctorId', candidate),
    ...(doctorId ? taken.blockedOf(doctorId) : []),
    ...(doctorId && isConsidered(considerations, 'externalEvents') ? taken.externalEvents : []),
    ...(isConsidered(considerations, 'crossOrgCommitments') ? taken.elsewhere(range) : []),
    ...prayerBlocksFor(context, range.start, range.end).map(toInterval),
    ...taken.blockedOf(null),
    ...(!chairId && isConsidered(considerations, 'chairOccupancy') ? taken.withoutFreeChair(candidate) : []),
  ];
};

/** The times at which clinic and doctor work and nothing else is in the way. */
export const computeFreeGaps = (candidate: SlotCandidate, context: SchedulingContext, range: Interval): Interval[] => {
  if (range.end <= range.start) return [];
  const { considerations, workSchedules } = context;
  const taken = takenTimesOf(context);
  const hasHours = workSchedules.length > 0 && isConsidered(considerations, 'organizationSchedule');
  const clinic = hasHours ? intersectIntervals(taken.clinicHours(range), [range]) : [range];
  const doctor = isConsidered(considerations, 'memberSchedule') ? taken.doctorHours(candidate.doctorId)(range) : null;
  const open = doctor ? intersectIntervals(clinic, doctor) : clinic;
  return subtractIntervals(open, buildBusy(candidate, context, range));
};
