import { showsBoundaryText } from '#/components/calendar/cells/gridLook';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { PageLayout } from '#/components/calendar/pageLayout';
import { lineHeightOf, widthOfWords } from '#/library/theme/textExtent';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { calendarLaneRules } from '../items/calendarLanes';

/** The column of a day, in points, and what lies over its background. */
export type DayRoom = {
  width: number;
  minuteHeight: number;
  textScale: number;
  blocks: PageLayout[number] | undefined;
};

const HOUR_MINUTES = 60;
/** Beside the words: the edges, and a sign before them. */
const MARGIN = 24;

const minHeightOf = (span: CalendarItemSpan) => calendarLaneRules.minHeight?.(span) ?? 0;

/** Whether no block lies over a line of words that begins then. */
export const isFree = (minute: number, { minuteHeight, textScale, blocks = [] }: DayRoom) => {
  const end = Math.min(MINUTES_OF_DAY, minute + lineHeightOf('xs', textScale) / minuteHeight);
  return !blocks.some(
    ({ span, from, to }) =>
      from < end && Math.max(to, from + minHeightOf(span as CalendarItemSpan) / minuteHeight) > minute,
  );
};

/** Whether words under a line of the background can be read whole. Between blocks, their ends would look like a part of those. */
export const isLegible = (words: string, minute: number, room: DayRoom) =>
  showsBoundaryText(room.minuteHeight * HOUR_MINUTES) &&
  widthOfWords(words, 'xs', room.textScale) <= room.width - MARGIN &&
  isFree(minute, room);
