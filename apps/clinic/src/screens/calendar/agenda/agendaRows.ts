import { addHours, formatISO, startOfDay } from 'date-fns';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { minuteOfDay } from '#/components/calendar/dayTime';
import type { AppointmentItemSpan, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { isAppointmentItem } from '../items/calendarItemKinds';

/** Above the appointments of one day; `date` as "2026-12-24". */
export type AgendaHeader = { type: 'header'; date: string; dayStart: Date; lastEnd: Date };
export type AgendaListRow = AgendaHeader | { type: 'item'; span: AppointmentItemSpan; dayStart: Date };

/** The appointments by the days on which they begin. */
export const toAgendaRows = (items: readonly CalendarItemSpan[], axis: DayAxis): AgendaListRow[] => {
  const days = new Map<string, { dayStart: Date; lastEnd: Date; spans: AppointmentItemSpan[] }>();
  for (const span of items.filter(isAppointmentItem)) {
    const { startDate, endDate } = resolveSpanDates(axis, span);
    const date = formatISO(startDate, { representation: 'date' });
    const day = days.get(date);
    if (!day) days.set(date, { dayStart: startOfDay(startDate), lastEnd: endDate, spans: [span] });
    else {
      day.spans.push(span);
      if (endDate > day.lastEnd) day.lastEnd = endDate;
    }
  }
  return [...days]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([date, { dayStart, lastEnd, spans }]): AgendaListRow[] => [
      { type: 'header', date, dayStart, lastEnd },
      ...spans
        .sort((one, other) => minuteOfDay(one.start) - minuteOfDay(other.start))
        .map((span) => ({ type: 'item' as const, span, dayStart })),
    ]);
};

/** The next free hour of a day, after its last appointment. */
export const hourAfter = ({ lastEnd }: AgendaHeader) => ({
  starts_at: lastEnd.toISOString(),
  ends_at: addHours(lastEnd, 1).toISOString(),
});

/** Where today is, or else the next day that has appointments; -1 if there is none. */
export const findToday = (rows: readonly AgendaListRow[], now = new Date()) => {
  const today = startOfDay(now);
  return rows.findIndex(({ type, dayStart }) => type === 'header' && dayStart >= today);
};
