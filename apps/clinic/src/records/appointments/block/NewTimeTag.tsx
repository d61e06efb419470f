import { useDayAxis } from '#/components/calendar/calendarContext';
import { rangeTextOf } from '#/components/calendar/clockTexts';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useLocale } from '#/library/locale/LocaleProvider';

/** The sizes of a block from which on its name has room above the tag, or beside it. */
const BELOW_FROM_HEIGHT = 40;
const BESIDE_FROM_WIDTH = 130;

type Props = { timeSpan: DayTimeRange; columnIndex: number; drawnHeight: number; drawnWidth: number };

/**
 * The new time of a block that is being moved or resized and has no room to show it. The tag may reach over the days
 * beside the block, but not over the edge of the calendar, where it would be cut off.
 */
export function NewTimeTag({ timeSpan, columnIndex, drawnHeight, drawnWidth }: Props) {
  const { numColumns } = useDayAxis();
  const isAtEnd = drawnWidth >= BESIDE_FROM_WIDTH || columnIndex === numColumns - 1;
  return (
    <PlainView
      className={`absolute inset-0 z-10 flex-row ${drawnHeight >= BELOW_FROM_HEIGHT ? 'items-end' : 'items-center'} ${isAtEnd ? 'justify-end' : ''}`}
    >
      <PlainView className="shrink-0 rounded-sm bg-primary-600 px-1">
        <PlainText className="font-num text-background-0 text-xs">
          {rangeTextOf(timeSpan, useLocale().clockFormatter)}
        </PlainText>
      </PlainView>
    </PlainView>
  );
}
