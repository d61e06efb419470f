import { addDays, isSameDay, max, startOfDay } from 'date-fns';

type VisibleWindow = { viewStart: Date; viewEnd: Date; nextWindowStart: Date };

/**
 * The day from which times are suggested, derived from the days that the calendar shows. A single day is the one that
 * is meant. If today is among several days, the search begins after them: whoever looks at them has seen that they are
 * full.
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
