/*
 * Turns the view's initial time and its scroll requests into calls of `scroll.scrollTo`. The
 * effect has no dependency list and runs after each commit, so `answered` holds the last request
 * dealt with and keeps other renders from scrolling.
 */
import { useLayoutEffect, useRef } from 'react';
import { scrollOffsetForTime } from './scrollOffsetForTime';
import type { ShownRows } from './shownRows';
import type { GridScroll } from './useGridScroll';
import { useWeekViewProps } from './weekViewProps';

type Options = { rows: ShownRows; viewportHeight: number; cellHeight: number; scroll: GridScroll };

/** Opens the grid at its initial time, and scrolls wherever the caller requests. */
export const useScrollToTime = ({ rows, viewportHeight, cellHeight, scroll }: Options) => {
  const { initialScrollTime: [hours, minutes] = [0, 0], scrollToTimeRequest, minutePrecision } = useWeekViewProps();
  const request = scrollToTimeRequest ?? null;
  // `undefined` means that nothing has been scrolled yet; `null` means that there was no request.
  const answered = useRef<typeof request>(undefined);
  useLayoutEffect(() => {
    const isFirst = answered.current === undefined;
    if (answered.current === request) return;
    answered.current = request;
    // A withdrawn request is recorded but moves nothing.
    if (!isFirst && !request) return;
    const time = request ?? { hours, minutes, isBeginning: true };
    const grid = { minutePrecision, cellHeight, firstVisibleRow: rows.first, visibleRowCount: rows.last - rows.first };
    scroll.scrollTo(scrollOffsetForTime({ ...time, ...grid, viewportHeight }), !isFirst);
  });
};
