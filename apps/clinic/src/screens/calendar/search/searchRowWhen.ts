import { max, parseISO, startOfDay, subDays } from 'date-fns';
import type { CalendarSearchRow } from './CalendarSearchRow';

export type SearchRowTiming = {
  start: Date;
  end: Date | null;
  isAllDay: boolean;
  /** Midnights in local time. */
  firstDay: Date;
  lastDay: Date;
};

/** The place in the calendar at which a result is shown. */
export type SearchJumpTarget = { key: string; date: Date; isAllDay: boolean };

const dayIn = (text: string | null) => {
  const date = /^\d{4}-\d{2}-\d{2}/.exec(text ?? '')?.[0];
  return date ? parseISO(date) : undefined;
};

/** The times and dates of an item. All-day items go by their dates, since their moments depend on a time zone. */
export const searchRowWhen = (row: CalendarSearchRow): SearchRowTiming => {
  const start = new Date(row.starts_at ?? dayIn(row.start_date) ?? Number.NaN);
  const end = row.ends_at ? new Date(row.ends_at) : null;
  const isAllDay = row.item_type !== 'appointment' && Boolean(row.is_all_day);
  const dayAfter = isAllDay ? dayIn(row.end_date) : undefined;
  const firstDay = (isAllDay && dayIn(row.start_date)) || startOfDay(start);
  const lastDay = dayAfter ? subDays(dayAfter, 1) : startOfDay(end && end > start ? end.getTime() - 1 : start);
  return { start, end, isAllDay, firstDay, lastDay: max([firstDay, lastDay]) };
};

export const searchRowTarget = (row: CalendarSearchRow): SearchJumpTarget => {
  const { start, isAllDay, firstDay } = searchRowWhen(row);
  return { key: row.key, date: isAllDay ? firstDay : start, isAllDay };
};
