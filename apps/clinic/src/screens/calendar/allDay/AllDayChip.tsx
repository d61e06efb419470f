import { differenceInCalendarDays } from 'date-fns';
import { useDayAxis } from '#/components/calendar/calendarContext';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { firstDayOf, lastDayOf } from '#/components/calendar/dayTime';
import type { ContextTriggerProps } from '#/components/layers/ResponsiveMenu';
import { Text } from '#/components/Text';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { TaskCompletionToggle } from '#/records/tasks/TaskCompletionToggle';
import { TaskContextMenu } from '#/records/tasks/TaskContextMenu';
import { mergeClasses } from '#/utils/mergeClasses';
import { useItemOpener } from '../state/useItemOpener';

/** A direction mark. Without it, "1/3" would be displayed from left to right, and be read as "3/1". */
const RIGHT_TO_LEFT = '\u200F';

/** The position of a column's day in the span, counted from the span's true start, and the span's number of days. */
export const dayOfSpan = (span: CalendarItemSpan, column: number, axis: DayAxis) => ({
  position: differenceInCalendarDays(axis.dateForColumn(column), resolveSpanDates(axis, span).startDate) + 1,
  total: lastDayOf(span) - firstDayOf(span) + 1,
});

type Props = {
  span: CalendarItemSpan;
  /** The column of the day in which the chip stands. */
  column: number;
  /** Left out for a chip that has a row to itself. */
  minWidth?: number;
  drawnWidth?: number;
  onAfterPress?: () => void;
};

/** An item that lasts one or more whole days. */
export function AllDayChip({ span, column, minWidth, drawnWidth, onAfterPress }: Props) {
  const { numberFormatter } = useLocale();
  const shortDate = useShortDate();
  const isTouch = useIsTouch();
  const axis = useDayAxis();
  const open = useItemOpener()(span, axis);
  const { meta = {} } = span;
  const { text: color } = useGetAccessibleColors()(meta.color);
  const { position, total } = dayOfSpan(span, column, axis);
  const chip = (menu?: Partial<ContextTriggerProps>) => (
    <RawBlockBase
      {...menu}
      compact
      span={span}
      TaskToggle={TaskCompletionToggle}
      spokenDay={shortDate(axis.dateForColumn(column), { withWeekday: true })}
      onPress={
        open
          ? () => {
              open();
              onAfterPress?.();
            }
          : undefined
      }
      afterChildren={
        total > 1 && (
          <Text className="shrink-0 font-num text-2xs opacity-80" style={{ color }}>
            {`${RIGHT_TO_LEFT}(${numberFormatter.format(position)}/${RIGHT_TO_LEFT}${numberFormatter.format(total)})`}
          </Text>
        )
      }
      drawnWidth={drawnWidth}
      className={minWidth === undefined ? mergeClasses(isTouch && 'min-h-11') : 'flex-1'}
      style={{ minWidth }}
      testID={`appointment-block-${span.id}`}
    />
  );
  if (meta.type !== 'task') return chip();
  return (
    <TaskContextMenu task={meta} completed={Boolean(meta.completed_at)} onAfterAction={onAfterPress} trigger={chip} />
  );
}
