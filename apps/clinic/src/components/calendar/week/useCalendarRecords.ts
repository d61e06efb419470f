import { useLayoutEffect, useState } from 'react';
import { createCalendarState, createGridState } from '../calendarContext';
import type { ShownRows } from './shownRows';
import { useWeekViewProps } from './weekViewProps';

type Options = { rows: ShownRows; cellWidth: number; cellHeight: number };

/** What goes on in the calendar, and how its grid is cut: made once, and followed by the parts. */
export const useCalendarRecords = ({ rows: { numRows, first, last }, cellWidth, cellHeight }: Options) => {
  const { direction, minutePrecision, page } = useWeekViewProps();
  const { numColumns } = page.axis;
  const grid = { numColumns, numRows, cellWidth, cellHeight, firstVisibleRow: first, lastVisibleRow: last };
  const [calendar$] = useState(() =>
    createCalendarState({
      direction,
      minutePrecision,
      moveTargetCell: null,
      resizeTargetCell: null,
      selectedCells: null,
      chosenBlock: null,
      hoveredCell: null,
      pointer: null,
    }),
  );
  const [grid$] = useState(() => createGridState(grid));
  useLayoutEffect(() => {
    calendar$.assign({ direction, minutePrecision });
    grid$.assign(grid);
  });
  return { calendar$, grid$ };
};
