/*
 * Lays out one day's cell of the all-day row: the chips that fit, a button that counts the rest,
 * and the add button. The number of rows is shared by the whole page, while the items and their
 * overflow belong to this day. Rendering the cell also reports its width through useAllDayCell,
 * from which the height of the row is computed elsewhere. AllItems holds its own open state and
 * shows the full list, whose chips and add button close it again.
 */
import { useMemo, useState } from 'react';
import { Pressable, View } from 'react-native';
import { useCalendarActiveTimes, useDayAxis } from '#/components/calendar/calendarContext';
import { ALL_DAY_CHIP_HEIGHT, allDayBandHeight } from '#/components/calendar/cells/gridLook';
import type { CellProps } from '#/components/calendar/weekView.types';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { RowNameContext, useLabelInRow } from '#/components/rowName';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { CalendarItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { mergeClasses } from '#/utils/mergeClasses';
import { AddToDay } from './AddToDay';
import { AllDayChip } from './AllDayChip';
import { useAllDayCell } from './allDayBand';
import { allDayBandCapacity, allDayVisibleCount } from './bandCapacity';

/** The all-day items of one day, above its hours. */
export function WeekViewAllDayRowCell({ column, cellWidth }: CellProps) {
  const axis = useDayAxis();
  const spans = useCalendarActiveTimes<CalendarItemMeta>();
  const page = useMemo(() => ({ axis, spans }), [axis, spans]);
  // For an empty day hasAddButton depends on the rights alone; beside chips it also needs enough
  // width.
  const { items, rows, geometry, hasAddButton } = useAllDayCell(page, column, cellWidth);
  // Here rows comes from the page's fullest day, so a day with few items may have room to spare.
  const { visible, overflow } = allDayVisibleCount(geometry, items.length, rows, hasAddButton);
  // The width of a chip when a row without buttons is shared out evenly. If one chip fits in a
  // row, a cell 160 wide with a padding of 4 gives 156. The lower limit of 1 prevents a division
  // by zero.
  const chipWidth = (cellWidth - geometry.padding) / Math.max(1, allDayBandCapacity(geometry, 1, 0));
  const isTouch = useIsTouch();
  const day = useLocale().fullDateFormatter.format(axis.dateForColumn(column));
  // Must keep the width that the capacity was computed with, or the last row would wrap and its
  // end be cut off.
  const button = { width: geometry.buttonWidth, height: ALL_DAY_CHIP_HEIGHT };
  return (
    <View
      testID={`all-day-c${column}`}
      className="flex-row flex-wrap content-start overflow-hidden p-[2px]"
      style={{ width: cellWidth, height: allDayBandHeight(rows), gap: geometry.chipGap }}
    >
      {items.slice(0, visible).map((span) => (
        <AllDayChip key={span.id} span={span} column={column} minWidth={geometry.minChipWidth} drawnWidth={chipWidth} />
      ))}
      <RowNameContext value={day}>
        {overflow > 0 && <AllItems column={column} items={items} day={day} overflow={overflow} style={button} />}
        {hasAddButton && (
          <AddToDay
            column={column}
            testID={`all-day-add-c${column}`}
            // A mouse reveals the button by hovering; a finger must see it.
            className={mergeClasses(!isTouch && 'opacity-0 web:focus-visible:opacity-100 web:hover:opacity-100')}
            style={items.length > 0 ? button : { flex: 1, height: '100%' }}
          />
        )}
      </RowNameContext>
    </View>
  );
}

type AllItemsProps = {
  column: number;
  day: string;
  /**
   * All items of the day, including those already visible as chips.
   */
  items: readonly CalendarItemSpan[];
  overflow: number;
  style: { width: number; height: number };
};

/** The button that counts the items without room, and opens a list of all. */
function AllItems({ column, day, items, overflow, style }: AllItemsProps) {
  const { numberFormatter } = useLocale();
  const [isOpen, setIsOpen] = useState(false);
  // Passed to the chips as onAfterPress and to AddToDay as onDone, so opening an item or a form
  // from the list also closes it.
  const close = () => setIsOpen(false);
  const count = numberFormatter.format(overflow);
  // The visible text is just "+2", so the spoken label says what is counted. The hook reads the
  // day from RowNameContext, which is why this component must be rendered inside that provider.
  const spoken = useLabelInRow(`عرض ${count} أخرى`);
  return (
    <ResponsiveLayer
      title={day}
      isAnchored
      size="xs"
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      testID={`all-day-items-c${column}`}
      trigger={(trigger) => (
        <Pressable
          {...trigger}
          role="button"
          aria-label={spoken}
          className="items-center justify-center rounded-sm active:bg-background-200 web:hover:bg-background-100"
          style={style}
          testID={`all-day-more-c${column}`}
        >
          <Text className="font-num text-typography-700 text-xs">{`+${count}`}</Text>
        </Pressable>
      )}
    >
      <View className="gap-1">
        {items.map((span) => (
          <AllDayChip key={span.id} span={span} column={column} onAfterPress={close} />
        ))}
        <AddToDay expanded column={column} onDone={close} className="h-9 self-start px-2" />
      </View>
    </ResponsiveLayer>
  );
}
