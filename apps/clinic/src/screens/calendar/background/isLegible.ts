import { showsBoundaryText } from '#/components/calendar/cells/gridLook';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { PageLayout } from '#/components/calendar/pageLayout';
import { lineHeightOf, widthOfWords } from '#/library/theme/textExtent';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { calendarLaneRules } from '../items/calendarLanes';

/** The room for a label in a day's column, in points, and the blocks over it. */
export type DayRoom = {
  width: number;
  minuteHeight: number;
  textScale: number;
  blocks: PageLayout[number] | undefined;
};

const HOUR_MINUTES = 60;
/** The width that a label needs besides its text, for the edges and an icon. */
const MARGIN = 24;

const minHeightOf = (span: CalendarItemSpan) => calendarLaneRules.minHeight?.(span) ?? 0;

/** Whether no block covers a line of text that begins at `minute`. */
export const isFree = (minute: number, { minuteHeight, textScale, blocks = [] }: DayRoom) => {
  const end = Math.min(MINUTES_OF_DAY, minute + lineHeightOf('xs', textScale) / minuteHeight);
  return !blocks.some(
    ({ span, from, to }) =>
      from < end && Math.max(to, from + minHeightOf(span as CalendarItemSpan) / minuteHeight) > minute,
  );
};

/** Whether a label of the background can be read whole: parts of it between blocks would look like text of these. */
export const isLegible = (words: string, minute: number, room: DayRoom) =>
  showsBoundaryText(room.minuteHeight * HOUR_MINUTES) &&
  widthOfWords(words, 'xs', room.textScale) <= room.width - MARGIN &&
  isFree(minute, room);
