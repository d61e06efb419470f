import { max, parseISO, startOfDay, subDays } from 'date-fns';
import type { CalendarSearchRow } from './CalendarSearchRow';

export type SearchRowTiming = {
  start: Date;
  end: Date | null;
  isAllDay: boolean;
  /** Midnights here. */
  firstDay: Date;
  lastDay: Date;
};

/** Where the calendar goes to show an item. */
export type SearchJumpTarget = { key: string; date: Date; isAllDay: boolean };

const dayIn = (text: string | null) => {
  const date = /^\d{4}-\d{2}-\d{2}/.exec(text ?? '')?.[0];
  return date ? parseISO(date) : undefined;
};

/** The dates that an item covers. Whole days go by their dates: their moments depend on where they were written. */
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
