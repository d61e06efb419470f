import type { Interval } from '../../schedules/interval';
import { intersectIntervals, subtractIntervals, toInterval } from '../../schedules/intervals';
import { dayBounds, localDayOf } from '../../schedules/openWindows';
import { prayerBlocksFor } from './rules';
import { isConsidered, type SchedulingConsiderations } from './schedulingConfig';
import type { SchedulingContext, SlotCandidate } from './schedulingContext';
import { type Taken, takenTimesOf } from './takenTimes';

/** The days to search: some around an anchor day, or two weeks from the candidate's own. */
export type SearchWindow = { anchorDay?: string; daysBefore?: number; daysAfter?: number };

const DAY_MS = 24 * 60 * 60 * 1000;

/** Whole local days, but nothing that is past. */
export const resolveRange = (
  candidate: SlotCandidate,
  { timeZone, now }: SchedulingContext,
  { anchorDay, daysBefore = 0, daysAfter = anchorDay ? 0 : 14 }: SearchWindow,
): Interval => {
  const anchor = dayBounds(anchorDay ?? localDayOf(candidate.startsAt, timeZone), timeZone).start;
  const dayAt = (days: number) => dayBounds(localDayOf(anchor + days * DAY_MS, timeZone), timeZone);
  return { start: Math.max(dayAt(-daysBefore).start, now), end: dayAt(daysAfter).end };
};

/** All that keeps this patient, doctor and chair from an appointment; in no order. */
export const buildBusy = (candidate: SlotCandidate, context: SchedulingContext, range: Interval): Interval[] => {
  const { patientId, doctorId, chairId, excludeAppointmentId } = candidate;
  const taken = takenTimesOf(context);
  const counts = (source: keyof SchedulingConsiderations) => isConsidered(context.considerations, source);
  const others = (bookings: readonly Taken[] = []) => bookings.filter(({ id }) => id !== excludeAppointmentId);
  return [
    ...(patientId && counts('patientAppointments') ? others(taken.ofPatient.get(patientId)) : []),
    ...(chairId && counts('chairOccupancy') ? others(taken.onChair.get(chairId)) : []),
    ...(doctorId ? [...others(taken.ofDoctor.get(doctorId)), ...(taken.blocked.get(doctorId) ?? [])] : []),
    ...(doctorId && counts('externalEvents') ? taken.externalEvents : []),
    ...(counts('crossOrgCommitments') ? taken.elsewhere(range) : []),
    ...prayerBlocksFor(context, range.start, range.end).map(toInterval),
    ...(taken.blocked.get(null) ?? []),
    ...(!chairId && counts('chairOccupancy') ? taken.withoutFreeChair(excludeAppointmentId) : []),
  ];
};

/** When the clinic and the doctor are there, and nothing else is in the way. */
export const computeFreeGaps = (candidate: SlotCandidate, context: SchedulingContext, range: Interval): Interval[] => {
  if (range.end <= range.start) return [];
  const taken = takenTimesOf(context);
  const counts = (source: keyof SchedulingConsiderations) => isConsidered(context.considerations, source);
  const hasHours = context.workSchedules.length > 0 && counts('organizationSchedule');
  const clinic = hasHours ? intersectIntervals(taken.clinicHours(range), [range]) : [range];
  const doctor = counts('memberSchedule') ? taken.doctorHours(candidate.doctorId)(range) : null;
  const open = doctor ? intersectIntervals(clinic, doctor) : clinic;
  return subtractIntervals(open, buildBusy(candidate, context, range));
};
