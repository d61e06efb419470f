import { addHours, formatISO, isSameDay, setHours, startOfDay } from 'date-fns';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { minuteOfDay } from '#/components/calendar/dayTime';
import { minuteOfClock } from '#/library/locale/timeOfDayTexts';
import {
  type AppointmentItemSpan,
  type CalendarItemSpan,
  isCancelled,
} from '#/records/appointments/block/calendarItem';
import { orderFromNow } from '#/records/appointments/visitStage';
import { isAppointmentItem } from '../items/calendarItemKinds';
import { type DoctorOfDay, isFreeAt } from '../people/doctorsOfDay';

/** The heading of a day; `date` as in "2026-12-24". */
export type AgendaHeader = { type: 'header'; date: string; dayStart: Date; lastEnd: Date };
/** The heading of an hour. */
export type AgendaHour = {
  type: 'hour';
  dayStart: Date;
  /** "now" is the heading of all patients who should be there by now, and of the rest of this hour. */
  hour: number | 'now';
  /** The free doctors; null if all are free, undefined where it isn't shown, as for past hours. */
  free?: readonly DoctorOfDay[] | null;
};
export type AgendaItem = {
  type: 'item';
  span: AppointmentItemSpan;
  dayStart: Date;
  /** The visit's doctor, where the day has several. */
  doctor?: DoctorOfDay;
};
/** The patients who are in the clinic, waiting. */
type AgendaWaiting = { type: 'waiting'; dayStart: Date; items: readonly AgendaItem[] };
export type AgendaListRow = AgendaHeader | AgendaHour | AgendaItem | AgendaWaiting;

type Day = {
  dayStart: Date;
  lastEnd: Date;
  spans: AppointmentItemSpan[];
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
  const free = doctors.filter((doctor) => isFreeAt(doctor, minute, minute + SHORTEST_VISIT_MINUTES));
  return free.length === doctors.length ? null : free;
};

const toItem = ({ dayStart, doctors }: Day, span: AppointmentItemSpan): AgendaItem => {
  const doctor = doctors.find(({ memberId }) => memberId === span.meta?.assigned_organization_member_id);
  const meta = doctor ? { ...span.meta, assigned_doctor_name: doctor.name } : span.meta;
  return { type: 'item', span: { ...span, meta }, dayStart, doctor };
};

/** The hours from `from` on, with their free doctors and appointments. A single doctor needs no such headings. */
const hourRows = (day: Day, spans: readonly AppointmentItemSpan[], from: number, isOver: boolean): AgendaListRow[] => {
  if (day.doctors.length === 0) return spans.map((span) => toItem(day, span));
  return HOURS.filter((hour) => hour >= from).flatMap((hour) => {
    const ofHour = spans.filter(({ start }) => Math.floor(minuteOfDay(start) / HOUR_MINUTES) === hour);
    const free = isOver ? undefined : freeAt(day.doctors, hour * HOUR_MINUTES);
    if (ofHour.length === 0 && free !== null && !free?.length) return [];
    return [{ type: 'hour', dayStart: day.dayStart, hour, free }, ...ofHour.map((span) => toItem(day, span))];
  });
};

/** The rows of today: past visits, "now", waiting patients, then coming visits. */
const rowsFromNow = (day: Day, now: Date): AgendaListRow[] => {
  const visits = day.spans.map((span) => {
    const { starts_at = null, ends_at = null, status = null } = span.meta ?? {};
    return { span, starts_at, ends_at, status: isCancelled(span.meta ?? {}) ? 'cancelled' : status };
  });
  const { over, waiting, next } = orderFromNow(visits, now);
  const minute = minuteOfClock(now);
  const nextHour = Math.floor(minute / HOUR_MINUTES) + 1;
  const isDue = ({ span }: (typeof next)[number]) => minuteOfDay(span.start) < nextHour * HOUR_MINUTES;
  const spansOf = (some: typeof next) => some.map(({ span }) => span);
  return [
    ...spansOf(over).map((span) => toItem(day, span)),
    {
      type: 'hour',
      dayStart: day.dayStart,
      hour: 'now',
      free: day.doctors.length > 0 ? freeAt(day.doctors, minute) : undefined,
    },
    ...(waiting.length > 0
      ? [{ type: 'waiting' as const, dayStart: day.dayStart, items: spansOf(waiting).map((span) => toItem(day, span)) }]
      : []),
    ...spansOf(next.filter(isDue)).map((span) => toItem(day, span)),
    ...hourRows(day, spansOf(next.filter((visit) => !isDue(visit))), nextHour, false),
  ];
};

type Options = {
  axis: DayAxis;
  now: Date;
  /** The doctors of a column's day. With this function, the axis' days are listed also without appointments. */
  doctorsOn?: (column: number) => readonly DoctorOfDay[];
};

/** Groups appointments by the day on which they begin. Where a day has several doctors, headings list the free ones. */
export const toAgendaRows = (
  items: readonly CalendarItemSpan[],
  { axis, now, doctorsOn }: Options,
): AgendaListRow[] => {
  const days = new Map<string, Day>();
  const dayOf = (date: Date, doctors: Day['doctors'] = []) => {
    const key = formatISO(date, { representation: 'date' });
    const dayStart = startOfDay(date);
    const day = days.get(key) ?? { dayStart, lastEnd: dayStart, spans: [], doctors };
    days.set(key, day);
    return day;
  };
  if (doctorsOn) {
    for (const [column, date] of axis.dates.entries()) {
      const doctors = doctorsOn(column);
      dayOf(date, doctors.length > 1 ? doctors : []);
    }
  }
  for (const span of items.filter(isAppointmentItem)) {
    const { startDate, endDate } = resolveSpanDates(axis, span);
    const day = dayOf(startDate);
    day.spans.push(span);
    if (endDate > day.lastEnd) day.lastEnd = endDate;
  }
  return [...days]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([date, day]): AgendaListRow[] => {
      const { dayStart, spans } = day;
      const lastEnd = spans.length > 0 ? day.lastEnd : setHours(dayStart, FIRST_HOUR);
      spans.sort((one, other) => minuteOfDay(one.start) - minuteOfDay(other.start));
      const header: AgendaHeader = { type: 'header', date, dayStart, lastEnd };
      if (isSameDay(dayStart, now)) return [header, ...rowsFromNow(day, now)];
      return [header, ...hourRows(day, spans, 0, dayStart < now)];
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
