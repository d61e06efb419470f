import { MINUTE_MS } from '@quorvelane/domain/durations';
import { blockedTimeInterval } from '#/records/schedules/blockedTimes';
import type { Interval } from '#/records/schedules/interval';
import { mergeIntervals, saturatedIntervals, toInterval } from '#/records/schedules/intervals';
import {
  externalCommitmentIntervalsForRange,
  memberOpenWindowsForRange,
  openWindowsForRange,
} from '#/records/schedules/openWindows';
import type { PrayerBlock } from '#/records/schedules/prayerTimes/prayerBlock';
import { memoize } from '#/utils/memoize';
import type { SchedulingAppointment, SchedulingContext, SlotCandidate } from './schedulingContext';

const ALL_TIME: Interval = { start: Number.NEGATIVE_INFINITY, end: Number.POSITIVE_INFINITY };

/** The people and things that an appointment occupies. */
export type Resource = 'patientId' | 'doctorId' | 'chairId';

/** An occupied time, with the id of what occupies it. */
export type Taken = Interval & { id: string };
/** The time of an appointment including the margin before and after it; `visit` is the time without them. */
type Booked = Taken & { visit: Interval };

const takesTime = ({ start, end }: Interval) => end > start;

/** Caches the last result, which also serves every span that lies within the one it was found for. */
const withinSpan = <Found>(find: (start: number, end: number) => Found) => {
  let last: { span: Interval; found: Found } | undefined;
  return (span: Interval): Found => {
    if (!last || span.start < last.span.start || span.end > last.span.end) {
      last = { span, found: find(span.start, span.end) };
    }
    return last.found;
  };
};

const sortOut = (context: SchedulingContext) => {
  const { timeZone, workSchedules, memberWorkSchedules = [], externalCommitments = [], doctorUserId } = context;
  const active = context.appointments.filter((appointment) => !appointment.canceledAt);
  const chairCount = context.chairs.filter((chair) => !chair.archivedAt).length;
  const chairMargin = Math.max(0, context.bufferMinutes) * MINUTE_MS;
  const takenBy = (appointments: readonly SchedulingAppointment[], marginMs: number): Booked[] =>
    appointments
      .map(({ id, startsAt: start, endsAt: end }) => ({
        id,
        start: start - marginMs,
        end: end + marginMs,
        visit: { start, end },
      }))
      .filter(takesTime);
  const bookingsOf = memoize((resource: Resource, resourceId: string, exceptId: string | null) =>
    takenBy(
      active.filter((appointment) => appointment[resource] === resourceId && appointment.id !== exceptId),
      resource === 'chairId' ? chairMargin : 0,
    ),
  );
  const withoutFreeChair = memoize((exceptId: string | null) => {
    if (chairCount === 0) return [];
    const onNone = active.filter(({ id, chairId }) => !chairId && id !== exceptId);
    const chairIds = new Set(active.flatMap(({ chairId }) => chairId || []));
    // The margins of two who follow each other on a chair overlap, yet they take one chair.
    const onChairs = [...chairIds].flatMap((chairId) => mergeIntervals(bookingsOf('chairId', chairId, exceptId)));
    return saturatedIntervals([...onChairs, ...takenBy(onNone, chairMargin)], chairCount, ALL_TIME);
  });
  const blocked = context.blockedTimes
    .map((one) => ({ id: one.id, memberId: one.memberId, reason: one.reason, ...blockedTimeInterval(one, timeZone) }))
    .filter(takesTime);

  return {
    /** The other appointments of the candidate's patient, doctor or chair; those on a chair with the margin. */
    othersOf: (resource: Resource, candidate: SlotCandidate) => {
      const resourceId = candidate[resource];
      return resourceId ? bookingsOf(resource, resourceId, candidate.excludeAppointmentId) : [];
    },
    /** The times at which other appointments take every chair, including the margin. */
    withoutFreeChair: ({ excludeAppointmentId }: SlotCandidate) => withoutFreeChair(excludeAppointmentId),
    /** The absences of a member; for null, the closures of the clinic. */
    blockedOf: memoize((memberId: string | null) => blocked.filter((one) => one.memberId === memberId)),
    externalEvents: context.externalEvents
      .filter((event) => event.busy)
      .map((event): Taken => ({ id: event.id, ...toInterval(event) }))
      .filter(takesTime),
    clinicHours: withinSpan((start, end) => openWindowsForRange(workSchedules, timeZone, start, end)),
    doctorHours: memoize((doctorId: string | null) =>
      withinSpan((start, end) => memberOpenWindowsForRange(memberWorkSchedules, doctorId, timeZone, start, end)),
    ),
    elsewhere: withinSpan((start, end) =>
      externalCommitmentIntervalsForRange(externalCommitments, doctorUserId, timeZone, start, end),
    ),
    prayers: withinSpan((start, end): readonly PrayerBlock[] => context.prayerBlocks?.(start, end) ?? []),
  };
};

const sortedOut = new WeakMap<SchedulingContext, ReturnType<typeof sortOut>>();

/** Indexes the taken times by patient, doctor and chair: once for each context, though many times are then tried. */
export const takenTimesOf = (context: SchedulingContext) => {
  const known = sortedOut.get(context) ?? sortOut(context);
  sortedOut.set(context, known);
  return known;
};
