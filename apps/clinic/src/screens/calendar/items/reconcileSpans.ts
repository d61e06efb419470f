import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { isSameContent } from '#/utils/isSameContent';
import { keepSame } from '#/utils/keepSame';

/** Keeps the former object of every unchanged item, so that only the others are rendered again. */
export const reconcileSpans = (previous: readonly CalendarItemSpan[], next: readonly CalendarItemSpan[]) => {
  const known = new Map(previous.map((span) => [span.id, span]));
  return keepSame(next, previous, (span) => {
    const former = span.id === undefined ? undefined : known.get(span.id);
    return former && isSameContent(former, span) ? former : span;
  });
};
