import { addDays, isSameDay, max, startOfDay } from 'date-fns';

type VisibleWindow = { viewStart: Date; viewEnd: Date; nextWindowStart: Date };

/**
 * From when on to look for a time, going by the days that the calendar shows: a single day is the one that is meant;
 * whoever looks at the present days has seen that they are full.
 */
export const resolveSuggestionAnchorDayForWindow = (
  { viewStart, viewEnd, nextWindowStart }: VisibleWindow,
  now = new Date(),
): Date => {
  const [first, last, today] = [startOfDay(viewStart), startOfDay(viewEnd), startOfDay(now)];
  if (isSameDay(first, last)) return first;
  if (first <= today && today <= last) return startOfDay(nextWindowStart);
  return max([first, today]);
};

export const resolveSuggestionAnchorDay = (viewStart: Date, visibleDayCount: number, now = new Date()): Date => {
  const days = visibleDayCount >= 1 ? Math.floor(visibleDayCount) : 1;
  const window = { viewStart, viewEnd: addDays(viewStart, days - 1), nextWindowStart: addDays(viewStart, days) };
  return resolveSuggestionAnchorDayForWindow(window, now);
};
