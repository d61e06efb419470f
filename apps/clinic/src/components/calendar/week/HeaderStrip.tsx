import { type ComponentType, memo } from 'react';
import { View } from 'react-native';
import { useDayAxis, useFixedLanes } from '../calendarContext';
import { DayLines } from '../cells/DayLines';
import type { Pager } from '../pager/usePager';
import type { CellProps, LaneHeadProps } from '../weekView.types';
import { PagesInTrack } from './PagesInTrack';
import { useWeekViewProps } from './weekViewProps';

/** The line between the days and the all-day row. */
const LINE_ABOVE = 'border-outline-300 border-t';

type RowProps = { Cell: ComponentType<CellProps>; width: number; className: string };

const CellsOfDays = memo(({ Cell, width, className }: RowProps) => {
  const { dates, numColumns } = useDayAxis();
  return (
    <View className={`flex-row ${className}`}>
      {dates.map((date, column) => (
        <Cell key={date.getTime()} column={column} cellWidth={width / numColumns} />
      ))}
    </View>
  );
});

type HeadsProps = Pick<RowProps, 'width'> & { Head?: ComponentType<LaneHeadProps>; gutter: number };

/** The headers of each day's fixed lanes, or of the day itself where it has none. */
const Heads = memo(({ Head, Cell, width, gutter }: HeadsProps & { Cell?: ComponentType<CellProps> }) => {
  const { dates, numColumns } = useDayAxis();
  const lanes = useFixedLanes();
  if (!lanes || !Head) {
    // Its room stays without headers, too: the all-day row stands below it, beside its label.
    return Cell ? <CellsOfDays Cell={Cell} width={width} className="flex-1" /> : <View className="flex-1" />;
  }
  const laneWidth = (width / numColumns - gutter) / lanes.keys.length;
  return (
    <View className="flex-1 flex-row">
      {dates.map((date) => (
        <View key={date.getTime()} className="flex-row" style={{ paddingEnd: gutter }}>
          {lanes.keys.map((key) => (
            <Head key={key} laneKey={key} width={laneWidth} />
          ))}
        </View>
      ))}
    </View>
  );
});

type Props = {
  pager: Pager;
  width: number;
  /** In points: the strip that stays free at the end of each day. */
  gutter: number;
};

/** The headers above the grid, which are swiped with its pages: the days or their lanes, and the all-day row. */
export function HeaderStrip({ pager, width, gutter }: Props) {
  const {
    horizontalHeaderHeight: height,
    verticalHeaderWidth,
    corner,
    headCorner,
    headerRowCell,
    laneHead,
    allDayRowCell,
  } = useWeekViewProps();
  if (height === 0) return null;
  return (
    <View className="flex-row border-outline-300 border-b" style={{ height }}>
      <View className="justify-end border-outline-300 border-e" style={{ width: verticalHeaderWidth }}>
        {headCorner && <View className="flex-1">{headCorner}</View>}
        {corner && <View className={LINE_ABOVE}>{corner}</View>}
      </View>
      <View style={{ width }}>
        <PagesInTrack pager={pager} hasTabStops>
          {() => (
            <>
              <DayLines />
              <Heads Head={laneHead} Cell={headerRowCell} width={width} gutter={gutter} />
              {allDayRowCell && <CellsOfDays Cell={allDayRowCell} width={width} className={LINE_ABOVE} />}
            </>
          )}
        </PagesInTrack>
      </View>
    </View>
  );
}
