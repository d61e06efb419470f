import { type ComponentType, memo } from 'react';
import { View } from 'react-native';
import { useDayAxis } from '../calendarContext';
import { DayLines } from '../cells/DayLines';
import type { Pager } from '../pager/usePager';
import type { CellProps } from '../weekView.types';
import { PagesInTrack } from './PagesInTrack';
import { useWeekViewProps } from './weekViewProps';

/** Parts the all-day row from the days. */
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

/** Stays above the grid, and follows its pages: the days, and what lasts all day. */
export function HeaderStrip({ pager, width }: { pager: Pager; width: number }) {
  const {
    horizontalHeaderHeight: height,
    verticalHeaderWidth,
    corner,
    headerRowCell,
    allDayRowCell,
  } = useWeekViewProps();
  if (height === 0) return null;
  return (
    <View className="flex-row border-outline-300 border-b" style={{ height }}>
      <View className="justify-end border-outline-300 border-e" style={{ width: verticalHeaderWidth }}>
        {corner && <View className={LINE_ABOVE}>{corner}</View>}
      </View>
      <View style={{ width }}>
        <PagesInTrack pager={pager}>
          {() => (
            <>
              <DayLines />
              {headerRowCell && <CellsOfDays Cell={headerRowCell} width={width} className="flex-1" />}
              {allDayRowCell && <CellsOfDays Cell={allDayRowCell} width={width} className={LINE_ABOVE} />}
            </>
          )}
        </PagesInTrack>
      </View>
    </View>
  );
}
