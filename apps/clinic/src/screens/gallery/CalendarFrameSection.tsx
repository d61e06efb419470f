/*
 * Draws what surrounds a calendar's blocks, namely headers, hours, lines and the hint for adding,
 * and then the handles of a held block. EmptyGrid makes its own calendar state, grid state and day
 * axis, and its cells read them from context. HeldBlock counts its changes in rows of a quarter
 * hour and turns them into position, height and times. Its calendar state comes from the section,
 * which shares one between all held blocks.
 */
import { addMinutes, startOfWeek } from 'date-fns';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash-2';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { BlockHandles } from '#/components/calendar/affordances/BlockHandles';
import type { HandleVariant } from '#/components/calendar/affordances/handlePlaces';
import {
  CalendarStateProvider,
  createCalendarState,
  createGridState,
  DayAxisProvider,
  GridProvider,
} from '#/components/calendar/calendarContext';
import { IDLE } from '#/components/calendar/calendarState';
import type { GridCell } from '#/components/calendar/cells';
import { GridRules } from '#/components/calendar/cells/GridRules';
import { DAY_NUMBER_ROW_HEIGHT, VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { HeaderColumn } from '#/components/calendar/cells/HeaderColumn';
import { HoverAddHint } from '#/components/calendar/cells/HoverAddHint';
import { WeekViewHeaderRowCell } from '#/components/calendar/cells/WeekViewHeaderRowCell';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { Sample } from './Sample';

/**
 * A whole day in quarter hours: 24 × 4. This goes with the precision of 15 minutes and with cells
 * a quarter of an hour's height.
 */
const NUM_ROWS = 96;

/**
 * The hovered cell comes after IDLE so that it replaces the idle one.
 */
const createState = (hoveredCell: GridCell | null = null) =>
  createCalendarState({
    direction: 'rtl',
    minutePrecision: 15,
    ...IDLE,
    hoveredCell,
  });

/**
 * `hours` holds the first hour shown and the hour at which the grid ends, so [8, 12] shows four
 * hours.
 */
type GridProps = { days: number; dayWidth?: number; hourHeight: number; hours?: readonly [number, number] };

/** A grid with its headers, hours and lines, but without blocks. */
function EmptyGrid({ days, dayWidth = 110, hourHeight, hours: [first, last] = [0, 24] }: GridProps) {
  // Pretends that the pointer rests on the first column, five quarters after the first hour, so
  // that the hint shows without a mouse. With first = 8 that is row 37, or 9:15.
  const [calendar$] = useState(() => createState({ column: 0, row: first * 4 + 5 }));
  // Made from the first render's sizes and not updated afterwards, so a grid must keep the props
  // it was mounted with. For hours 8 to 12 the visible rows are 32 to 48.
  const [grid$] = useState(() =>
    createGridState({
      numColumns: days,
      numRows: NUM_ROWS,
      cellWidth: dayWidth,
      cellHeight: hourHeight / 4,
      firstVisibleRow: first * 4,
      lastVisibleRow: last * 4,
    }),
  );
  // Several days begin on this week's Saturday, while a single day is today. The memo keeps the
  // same dates between renders.
  const axis = useMemo(
    () => contiguousDayAxis(days > 1 ? startOfWeek(new Date(), { weekStartsOn: 6 }) : new Date(), days),
    [days],
  );
  // Lays out all 24 hours and pulls them up, and the row around them clips the rest. With hours 8
  // to 12 at 88 an hour, the content is 2112 high and starts at -704, behind a window of 352.
  const whole = { top: -first * hourHeight, height: 24 * hourHeight };
  // The header's start padding equals the width of the hour column, which keeps each day number
  // above its own column. The second column is the picked one, so a grid of one day has none.
  return (
    <CalendarStateProvider value={calendar$}>
      <GridProvider value={grid$}>
        <DayAxisProvider axis={axis}>
          <View {...{ dir: 'rtl' }}>
            <View
              className="flex-row border-outline-300 border-b"
              style={{ height: DAY_NUMBER_ROW_HEIGHT, paddingStart: VERTICAL_HEADER_WIDTH }}
            >
              {axis.dates.map((date, column) => (
                <WeekViewHeaderRowCell
                  key={date.getTime()}
                  column={column}
                  cellWidth={dayWidth}
                  isPicked={column === 1}
                />
              ))}
            </View>
            <View className="flex-row overflow-hidden" style={{ height: (last - first) * hourHeight }}>
              <View className="border-outline-300 border-e" style={{ width: VERTICAL_HEADER_WIDTH }}>
                <View className="absolute start-0 end-0" style={whole}>
                  <HeaderColumn />
                </View>
              </View>
              <View style={{ width: days * dayWidth }}>
                <View className="absolute start-0 end-0" style={whole}>
                  <GridRules />
                  <HoverAddHint gutter={0} />
                </View>
              </View>
            </View>
          </View>
        </DayAxisProvider>
      </GridProvider>
    </CalendarStateProvider>
  );
}

/**
 * Pairs of width and height, from roomy to tiny. Only the first is wider than 200 and so gets the
 * actions. The pair makes the key, because widths and heights each repeat.
 */
const BLOCKS = [
  [320, 100],
  [160, 90],
  [160, 25],
  [60, 50],
  [40, 25],
] as const;
const ACTIONS = [
  { icon: Trash, label: 'حذف', onPress: () => showToast({ id: 'held', text: 'حذف' }) },
  { icon: Pencil, label: 'تعديل', onPress: () => showToast({ id: 'held', text: 'تعديل' }) },
];
/**
 * The height of one quarter hour, so a step of one row moves an edge by 10 and its time by 15
 * minutes.
 */
const ROW_HEIGHT = 10;
/**
 * Months count from zero, so 11 is December.
 */
const NINE = new Date(2026, 11, 22, 9);

type HeldProps = { width: number; height: number; variant: HandleVariant };

/** A block with its handles. Here these take only arrow keys: fingers and mice need a whole grid. */
function HeldBlock({ width, height, variant }: HeldProps) {
  // How many rows each edge has moved from where it began, with later as positive. For a height of
  // 90, start 1 and end 2 give a top of 10, a height of 100 and the times 9:15 to 10:30.
  const [rows, setRows] = useState({ start: 0, end: 0 });
  // The bottom is negated because a later end must reach below the original box. In onStep the
  // 'start' and 'end' handles move only their own edge, and any other handle moves both, which
  // shifts the block without changing its length.
  return (
    <View {...{ dir: 'rtl' }} className="my-6" style={{ width, height }}>
      <View
        className="absolute start-0 end-0 rounded-sm border border-info-300 bg-info-100 px-2"
        style={{ top: rows.start * ROW_HEIGHT, bottom: -rows.end * ROW_HEIGHT }}
      >
        <Text numberOfLines={1} className="font-semibold text-info-800 text-sm">
          سامر
        </Text>
        <BlockHandles
          width={width}
          height={height + (rows.end - rows.start) * ROW_HEIGHT}
          variant={variant}
          startDate={addMinutes(NINE, rows.start * 15)}
          endDate={addMinutes(NINE, 60 + rows.end * 15)}
          onStep={(handle, { row }) =>
            setRows(({ start, end }) => ({
              start: handle === 'end' ? start : start + row,
              end: handle === 'start' ? end : end + row,
            }))
          }
          actions={width > 200 ? ACTIONS : undefined}
        />
      </View>
    </View>
  );
}

/** The parts around the blocks of a calendar's grid. */
export function CalendarFrameSection() {
  // Has no hovered cell, unlike the state inside each EmptyGrid, and is made once so that
  // rerenders don't reset it.
  const [calendar$] = useState(() => createState());
  return (
    <>
      <Sample title="أيام وساعات، من ٨ إلى ١٢">
        <EmptyGrid days={7} hourHeight={88} hours={[8, 12]} />
      </Sample>
      <Sample title="يوم واحد، وتقويم مصغّر">
        <EmptyGrid days={1} hourHeight={40} hours={[7, 14]} />
        <EmptyGrid days={2} hourHeight={15} />
        <EmptyGrid days={2} hourHeight={9} />
        <EmptyGrid days={7} dayWidth={43} hourHeight={20} hours={[8, 14]} />
      </Sample>
      <CalendarStateProvider value={calendar$}>
        {(['desktop', 'touch'] as const).map((variant) => (
          <Sample key={variant} title={variant === 'touch' ? 'الإمساك بموعد بالإصبع' : 'الإمساك بموعد بالفأرة'}>
            {BLOCKS.map(([width, height]) => (
              <HeldBlock key={`${width} ${height}`} width={width} height={height} variant={variant} />
            ))}
          </Sample>
        ))}
      </CalendarStateProvider>
    </>
  );
}
