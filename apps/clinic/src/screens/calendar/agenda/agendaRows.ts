import { addHours, formatISO, isSameDay, setHours, startOfDay } from 'date-fns';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import {
  absoluteMinute,
  daysFrom,
  dayTimeAt,
  firstDayOf,
  lastDayOf,
  MINUTES_OF_DAY,
  minuteOfDay,
} from '#/components/calendar/dayTime';
import { minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { type CalendarItemSpan, isCancelled } from '#/records/appointments/block/calendarItem';
import { orderFromNow } from '#/records/appointments/visitStage';
import { isAllDayCalendarItem, isAppointmentItem } from '../items/calendarItemKinds';
import { isClosure } from '../items/calendarLanes';
import { type DoctorOfDay, isFreeAt } from '../people/doctorsOfDay';

/** The heading of a day; `date` as in "2026-12-24". */
export type AgendaHeader = { type: 'header'; date: string; dayStart: Date; lastEnd: Date };
/** The heading of an hour. */
export type AgendaHour = {
  type: 'hour';
  dayStart: Date;
  /** "now" is the heading of all patients who should be there by now, and of the rest of this hour. */
  hour: number | 'now';
  /** The free doctors; null if all are free, undefined where it isn't shown, as for past hours and filtered days. */
  free?: readonly DoctorOfDay[] | null;
};
export type AgendaItem = {
  type: 'item';
  /** With the times that it has on this day. */
  span: CalendarItemSpan;
  /** The item as it was given, which may have begun earlier or end later. */
  whole: CalendarItemSpan;
  dayStart: Date;
  /** The visit's doctor, where the day has several. */
  doctor?: DoctorOfDay;
};
/** "waiting" has the patients who are in the clinic; the others have closures and absences, or tasks and events. */
type AgendaGroup = { type: 'waiting' | 'away' | 'allDay'; dayStart: Date; items: readonly AgendaItem[] };
export type AgendaListRow = AgendaHeader | AgendaHour | AgendaItem | AgendaGroup;

type Day = {
  dayStart: Date;
  lastEnd: Date;
  items: AgendaItem[];
  /** The items that last from midnight to midnight. */
  allDay: AgendaItem[];
  /** The day's doctors; empty where there is only one. */
  doctors: readonly DoctorOfDay[];
};

const HOUR_MINUTES = 60;
const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
/** A doctor counts as free only if a visit of this length is possible. */
const SHORTEST_VISIT_MINUTES = 30;
/** The hour that is proposed for the first appointment of an empty day. */
const FIRST_HOUR = 9;

const freeAt = (doctors: readonly DoctorOfDay[], minute: number): AgendaHour['free'] => {
  if (doctors.some(({ isFiltered }) => isFiltered)) return undefined;
  const free = doctors.filter((doctor) => isFreeAt(doctor, minute, minute + SHORTEST_VISIT_MINUTES));
  return free.length === doctors.length ? null : free;
};

const isAway = ({ span }: AgendaItem) => span.meta?.type === 'member-blocked';
const startOf = ({ span }: AgendaItem) => minuteOfDay(span.start);

/** Closures first, then absences, then all others. */
const compareKinds = (one: AgendaItem, other: AgendaItem) =>
  Number(isClosure(other.span)) - Number(isClosure(one.span)) || Number(isAway(other)) - Number(isAway(one));
const compareItems = (one: AgendaItem, other: AgendaItem) => startOf(one) - startOf(other) || compareKinds(one, other);

const groupOf = (type: AgendaGroup['type'], { dayStart }: Day, items: readonly AgendaItem[]): AgendaGroup[] =>
  items.length > 0 ? [{ type, dayStart, items }] : [];

/** The hours from `from` on, with their free doctors and items. A single doctor needs no such headings. */
const hourRows = (day: Day, items: readonly AgendaItem[], from: number, isOver: boolean): AgendaListRow[] => {
  if (day.doctors.length === 0) return [...items];
  return HOURS.filter((hour) => hour >= from).flatMap((hour) => {
    const ofHour = items.filter((item) => Math.floor(startOf(item) / HOUR_MINUTES) === hour);
    const free = isOver ? undefined : freeAt(day.doctors, hour * HOUR_MINUTES);
    if (ofHour.length === 0 && free !== null && !free?.length) return [];
    return [{ type: 'hour', dayStart: day.dayStart, hour, free }, ...ofHour];
  });
};

/** Whether an item of today that is no visit is over. A task stays with what is due until it is done. */
const isPast = ({ span: { start, end, meta } }: AgendaItem, minute: number) =>
  meta?.type === 'task'
    ? Boolean(meta.completed_at) && minuteOfDay(start) <= minute
    : absoluteMinute(end) - start.day * MINUTES_OF_DAY <= minute;

/**
 * The rows of today: what is over, "now", who is away, waiting patients, then what comes. The list opens at "now", so
 * that a closed day is seen at once.
 */
const rowsFromNow = (day: Day, now: Date): AgendaListRow[] => {
  const minute = minuteOfClock(now);
  const visits = day.items.flatMap((item) => {
    if (!isAppointmentItem(item.span)) return [];
    const { starts_at = null, ends_at = null, status = null, ...meta } = item.span.meta ?? {};
    return [{ item, starts_at, ends_at, status: isCancelled({ ...meta, status }) ? 'cancelled' : status }];
  });
  const stages = orderFromNow(visits, now);
  const waiting = stages.waiting.map(({ item }) => item);
  const over = new Set(stages.over.map(({ item }) => item));
  const isOver = (item: AgendaItem) => (isAppointmentItem(item.span) ? over.has(item) : isPast(item, minute));
  const next = day.items.filter((item) => !isOver(item) && !waiting.includes(item));
  const nextHour = Math.floor(minute / HOUR_MINUTES) + 1;
  const isDue = (item: AgendaItem) => startOf(item) < nextHour * HOUR_MINUTES;
  return [
    ...day.items.filter(isOver),
    {
      type: 'hour',
      dayStart: day.dayStart,
      hour: 'now',
      free: day.doctors.length > 0 ? freeAt(day.doctors, minute) : undefined,
    },
    ...groupOf('away', day, day.allDay.filter(isAway)),
    ...groupOf('waiting', day, waiting),
    ...next.filter(isDue),
    ...groupOf(
      'allDay',
      day,
      day.allDay.filter((item) => !isAway(item)),
    ),
    ...hourRows(
      day,
      next.filter((item) => !isDue(item)),
      nextHour,
      false,
    ),
  ];
};

/** The part of an item that lies on a day; null if it lasts all of it. */
const partOn = (day: number, span: CalendarItemSpan): CalendarItemSpan | null => {
  const midnight = day * MINUTES_OF_DAY;
  const [start, end] = [absoluteMinute(span.start) - midnight, absoluteMinute(span.end) - midnight];
  if (isAllDayCalendarItem(span) || (start <= 0 && end >= MINUTES_OF_DAY)) return null;
  if (start >= 0 && end <= MINUTES_OF_DAY) return span;
  return {
    ...span,
    start: dayTimeAt(day, Math.max(0, start)),
    end: dayTimeAt(day, Math.min(MINUTES_OF_DAY, end)),
  };
};

type Options = {
  axis: DayAxis;
  now: Date;
  /** The doctors of a column's day. With this function, the axis' days are listed also without appointments. */
  doctorsOn?: (column: number) => readonly DoctorOfDay[];
};

/**
 * Groups items by day: visits stand on the day on which they begin, all others on each of the axis' days that they
 * reach. Where a day has several doctors, headings list the free ones.
 */
export const toAgendaRows = (
  items: readonly CalendarItemSpan[],
  { axis, now, doctorsOn }: Options,
): AgendaListRow[] => {
  const days = new Map<string, Day>();
  const dayOf = (date: Date, doctors: Day['doctors'] = []) => {
    const key = formatISO(date, { representation: 'date' });
    const dayStart = startOfDay(date);
    const day = days.get(key) ?? { dayStart, lastEnd: dayStart, items: [], allDay: [], doctors };
    days.set(key, day);
    return day;
  };
  if (doctorsOn) {
    for (const [column, date] of axis.dates.entries()) {
      const doctors = doctorsOn(column);
      dayOf(date, doctors.length > 1 ? doctors : []);
    }
  }
  for (const span of items) {
    const { startDate, endDate } = resolveSpanDates(axis, span);
    if (isAppointmentItem(span)) {
      const day = dayOf(startDate);
      const doctor = day.doctors.find(({ memberId }) => memberId === span.meta?.assigned_organization_member_id);
      const meta = doctor ? { ...span.meta, assigned_doctor_name: doctor.name } : span.meta;
      day.items.push({ type: 'item', span: { ...span, meta }, whole: span, dayStart: day.dayStart, doctor });
      if (endDate > day.lastEnd) day.lastEnd = endDate;
      continue;
    }
    const reached = axis.dates.filter((_, column) => firstDayOf(span) <= column && column <= lastDayOf(span));
    for (const date of reached.length > 0 ? reached : [startDate]) {
      const day = dayOf(date);
      const part = partOn(daysFrom(axis.rangeStart, date), span);
      const item: AgendaItem = { type: 'item', span: part ?? span, whole: span, dayStart: day.dayStart };
      (part ? day.items : day.allDay).push(item);
    }
  }
  return [...days]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([date, day]): AgendaListRow[] => {
      const { dayStart, items: ofDay, allDay } = day;
      const lastEnd = day.lastEnd > dayStart ? day.lastEnd : setHours(dayStart, FIRST_HOUR);
      ofDay.sort(compareItems);
      allDay.sort(compareKinds);
      const header: AgendaHeader = { type: 'header', date, dayStart, lastEnd };
      if (isSameDay(dayStart, now)) return [header, ...rowsFromNow(day, now)];
      return [
        header,
        ...groupOf('away', day, allDay.filter(isAway)),
        ...groupOf(
          'allDay',
          day,
          allDay.filter((item) => !isAway(item)),
        ),
        ...hourRows(day, ofDay, 0, dayStart < now),
      ];
    });
};

/** The next free hour of a day, after its last appointment. */
export const hourAfter = ({ lastEnd }: AgendaHeader) => ({
  starts_at: lastEnd.toISOString(),
  ends_at: addHours(lastEnd, 1).toISOString(),
});

/** The index of "now", or else of the next day that has appointments; -1 if there is none. */
export const findNow = (rows: readonly AgendaListRow[], now: Date) => {
  const index = rows.findIndex((row) => row.type === 'hour' && row.hour === 'now');
  return index < 0 ? rows.findIndex(({ type, dayStart }) => type === 'header' && dayStart > now) : index;
};
