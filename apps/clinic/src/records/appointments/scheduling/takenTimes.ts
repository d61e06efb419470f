import { remember } from '../../../utils/remember';
import { blockedTimeInterval } from '../../schedules/blockedTimes';
import type { Interval } from '../../schedules/interval';
import { inflate, saturatedIntervals, toInterval } from '../../schedules/intervals';
import {
  externalCommitmentIntervalsForRange,
  memberOpenWindowsForRange,
  openWindowsForRange,
} from '../../schedules/openWindows';
import type { PrayerBlock } from '../../schedules/prayerTimes/prayerBlock';
import type { SchedulingAppointment, SchedulingContext } from './schedulingContext';

const MINUTE_MS = 60_000;
const ALL_TIME: Interval = { start: Number.NEGATIVE_INFINITY, end: Number.POSITIVE_INFINITY };

/** Time that something takes; what takes none is in nobody's way. */
export type Taken = Interval & { id: string };
const takesTime = ({ start, end }: Interval) => end > start;

const groupBy = <Item>(items: readonly Item[], keyOf: (item: Item) => string | null) => {
  const groups = new Map<string | null, Item[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
};

/** What was found for a span serves all that lies within it. */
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
  const margin = context.bufferMinutes * MINUTE_MS;
  const active = context.appointments.filter((appointment) => !appointment.canceledAt);
  const withMargin = active.map((appointment) => ({ ...appointment, ...inflate(toInterval(appointment), margin) }));
  const bookingsBy = (keyOf: (appointment: SchedulingAppointment) => string | null) =>
    groupBy(active.map((appointment) => ({ ...appointment, ...toInterval(appointment) })).filter(takesTime), keyOf);
  const blocked = context.blockedTimes
    .map((one) => ({ id: one.id, memberId: one.memberId, reason: one.reason, ...blockedTimeInterval(one, timeZone) }))
    .filter(takesTime);
  const chairCount = context.chairs.filter((chair) => !chair.archivedAt).length;

  return {
    ofPatient: bookingsBy((appointment) => appointment.patientId),
    ofDoctor: bookingsBy((appointment) => appointment.doctorId),
    /** With the margin around each. */
    onChair: groupBy(withMargin.filter(takesTime), (appointment) => appointment.chairId),
    /** By the member who is away; null is the whole clinic. */
    blocked: groupBy(blocked, (one) => one.memberId || null),
    externalEvents: context.externalEvents
      .filter((event) => event.busy)
      .map((event): Taken => ({ id: event.id, ...toInterval(event) }))
      .filter(takesTime),
    /** When every chair in use is taken, but for the appointment that is being edited. */
    withoutFreeChair: remember((exceptId: string | null) =>
      chairCount > 0
        ? saturatedIntervals(
            withMargin.filter(({ id }) => id !== exceptId),
            chairCount,
            ALL_TIME,
          )
        : [],
    ),
    clinicHours: withinSpan((start, end) => openWindowsForRange(workSchedules, timeZone, start, end)),
    doctorHours: remember((doctorId: string | null) =>
      withinSpan((start, end) => memberOpenWindowsForRange(memberWorkSchedules, doctorId, timeZone, start, end)),
    ),
    elsewhere: withinSpan((start, end) =>
      externalCommitmentIntervalsForRange(externalCommitments, doctorUserId, timeZone, start, end),
    ),
    prayers: withinSpan((start, end): readonly PrayerBlock[] => context.prayerBlocks?.(start, end) ?? []),
  };
};

const sortedOut = new WeakMap<SchedulingContext, ReturnType<typeof sortOut>>();

/** Who and what is taken when: sorted out once for each context, however many times are then tried. */
export const takenTimesOf = (context: SchedulingContext) => {
  const known = sortedOut.get(context) ?? sortOut(context);
  sortedOut.set(context, known);
  return known;
};
