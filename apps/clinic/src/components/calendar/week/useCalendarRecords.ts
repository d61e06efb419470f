/*
 * Creates the observables for a calendar's state and its grid's measures once, then copies the
 * current props and measures into them after each render.
 */
import { useLayoutEffect, useState } from 'react';
import { createCalendarState, createGridState } from '../calendarContext';
import { IDLE } from '../calendarState';
import type { ShownRows } from './shownRows';
import { useWeekViewProps } from './weekViewProps';

type Options = { rows: ShownRows; cellWidth: number; cellHeight: number };

/** The observables of a calendar's state and of its grid's measures, of which components observe single fields. */
export const useCalendarRecords = ({ rows: { numRows, first, last }, cellWidth, cellHeight }: Options) => {
  const { direction, minutePrecision, page } = useWeekViewProps();
  const { numColumns } = page.axis;
  const grid = { numColumns, numRows, cellWidth, cellHeight, firstVisibleRow: first, lastVisibleRow: last };
  const [calendar$] = useState(() =>
    createCalendarState({
      direction,
      minutePrecision,
      ...IDLE,
    }),
  );
  // The first measures go in at creation, so children can read them in the first render, before
  // any effect has run.
  const [grid$] = useState(() => createGridState(grid));
  // Without a dependency list this follows each commit, before paint. It assigns only the fields
  // that come from props and measures, so the rest of the calendar's state, such as a selection,
  // survives a render.
  useLayoutEffect(() => {
    calendar$.assign({ direction, minutePrecision });
    grid$.assign(grid);
  });
  return { calendar$, grid$ };
};
