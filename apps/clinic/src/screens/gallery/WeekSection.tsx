/*
 * Drives the calendar's week grid with made-up items, so that paging, zooming, moving, resizing
 * and creating can be tried in isolation. The choices at the top build a function from a date to
 * an axis; the axis of the current date then selects the page to show and, through its origins,
 * the two neighbouring pages. Spans drawn on the grid wait in pending until the add button turns
 * them into items. Edits go through useItems, whose last action is printed below the grid.
 */
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { GridRules } from '#/components/calendar/cells/GridRules';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { WeekViewHeaderRowCell } from '#/components/calendar/cells/WeekViewHeaderRowCell';
import { beginAt, type DayTimeSpan } from '#/components/calendar/dayTime';
import { WeekView } from '#/components/calendar/WeekView';
import { useAutoSetActiveDate } from '#/components/calendar/week/useAutoSetActiveDate';
import { useCalendarZoom } from '#/components/calendar/zoom/useCalendarZoom';
import { Text } from '#/components/Text';
import { ItemBlock } from './week/ItemBlock';
import { createAxes } from './week/itemPages';
import type { Item } from './week/madeUpItems';
import { useItems } from './week/useItems';
import { type Chosen, WeekChoices } from './week/WeekChoices';

/**
 * Minutes since midnight: 480 is 08:00 and 1200 is 20:00.
 */
const WORKING_HOURS = { startMinute: 8 * 60, endMinute: 20 * 60 };
/** No steps: these blocks look the same in every size. */
const ANY_SIZE = { heights: [], widths: [] };
/**
 * A span without meta, which the type allows, gets an empty label.
 */
const labelOf = ({ meta }: DayTimeSpan<Item>) => meta?.title ?? '';

/** The calendar's grid by itself, with all its interactions. */
export function WeekSection() {
  // The initializer runs once, so "today" stays the moment of mounting. It is the date that the
  // today button returns to, and also the grid's current time, which therefore does not advance.
  const [today] = useState(() => new Date());
  const [date, setDate] = useState(today);
  const [chosen, setChosen] = useState<Chosen>({
    direction: 'rtl',
    columns: '7',
    days: 'all',
    hours: 'all',
    amount: '20',
  });
  // Held here and not in the grid, because the grid, the add button and useAutoSetActiveDate all
  // work on the same list.
  const [pending, setPending] = useState<readonly DayTimeSpan<Item>[]>([]);
  // Rebuilt only when the columns or the open days change, so turning pages keeps the same
  // function. The choices are strings: "7" becomes 7 here.
  const axisAt = useMemo(
    () => createAxes(Number(chosen.columns), chosen.days === 'open'),
    [chosen.columns, chosen.days],
  );
  const items = useItems(today, Number(chosen.amount));
  const { zoom, zoomIn, zoomOut, reset, fit } = useCalendarZoom();

  const axis = axisAt(date);
  useAutoSetActiveDate({ axis, pendingCreationTimes: pending, setPendingCreationTimes: setPending });
  // Asks the axis for the next origin instead of adding days, so the step follows the chosen
  // columns and open days. The buttons and the grid's onPageChange share it.
  const turn = (delta: 1 | -1) => setDate(delta > 0 ? axis.nextOrigin() : axis.previousOrigin());
  const { selected } = items;
  // The buttons appear in the order of these keys. Each key also ends the button's testID, as in
  // week-zoom-in, and looks up its disabled state in isIdle.
  const actions = {
    previous: ['السابق', () => turn(-1)],
    today: ['اليوم', () => setDate(today)],
    next: ['التالي', () => turn(1)],
    'zoom-in': ['تكبير', zoomIn],
    'zoom-out': ['تصغير', zoomOut],
    'zoom-reset': ['الحجم المعتاد', reset],
    'zoom-fit': ['اليوم كلّه', fit],
    add: [
      'إضافة',
      () => {
        // The spans are placed on the axis shown now. Clearing the list afterwards disables the
        // button again, so a second press cannot add them twice.
        for (const span of pending) items.add(axis, span);
        setPending([]);
      },
    ],
    delete: ['حذف', () => selected && items.remove(selected)],
  } as const;
  // Only these two can be disabled; the lookup gives undefined for the others, which leaves them
  // enabled.
  const isIdle: Record<string, boolean> = { add: pending.length === 0, delete: !selected };
  return (
    <View className="gap-4">
      <WeekChoices chosen={chosen} onChange={setChosen} />
      <View className="flex-row flex-wrap gap-3">
        {Object.entries(actions).map(([name, [label, onPress]]) => (
          <Button
            key={name}
            size="xs"
            variant="outline"
            testID={`week-${name}`}
            isDisabled={isIdle[name]}
            onPress={onPress}
          >
            <ButtonText>{label}</ButtonText>
          </Button>
        ))}
      </View>
      <View className="h-[700px] overflow-hidden rounded-md border border-outline-200">
        <WeekView<Item>
          testID="week"
          direction={chosen.direction === 'ltr' ? 'ltr' : 'rtl'}
          minutePrecision={15}
          page={items.pageOf(axis)}
          neighbours={{
            previous: items.pageOf(axisAt(axis.previousOrigin())),
            next: items.pageOf(axisAt(axis.nextOrigin())),
          }}
          onPageChange={turn}
          zoom={zoom}
          visibleTimeRange={chosen.hours === 'open' ? WORKING_HOURS : undefined}
          initialScrollTime={[8, 0]}
          concreteTimeComponent={ItemBlock}
          blockSteps={ANY_SIZE}
          blockLabel={labelOf}
          onBlockPress={({ id }) => items.select(id)}
          onTimeMove={(id, start, span) => items.place(id, axis, beginAt(span, start), 'نقل')}
          onTimeResize={(id, span) => items.place(id, axis, span, 'تغيير المدّة')}
          pendingCreationTimes={pending}
          onPendingCreationTimesChange={setPending}
          backgroundComponent={GridRules}
          headerRowCell={WeekViewHeaderRowCell}
          horizontalHeaderHeight={DAY_NUMBER_ROW_HEIGHT}
          verticalHeaderWidth={VERTICAL_HEADER_WIDTH}
          currentTime={today}
        />
      </View>
      <Text testID="week-done" className="text-sm">
        {items.lastDone}
      </Text>
    </View>
  );
}
