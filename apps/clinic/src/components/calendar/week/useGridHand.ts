/*
 * Assembles the actions that the grid's input handling may call. The caller's block and time
 * handlers pass through as they are, selected cells become pending spans, and scrolling, zooming
 * and paging go to the grid's own hooks. Optional actions stay undefined or are left out when the
 * caller or the pager doesn't support them.
 */
import type { Observable } from '@legendapp/state';
import type { CalendarState } from '../calendarState';
import type { GridGeometry } from '../interaction/gridController.types';
import { useGridInteraction } from '../interaction/useGridInteraction';
import type { Pager } from '../pager/usePager';
import { spansOfCells } from './spansOfCells';
import type { GridScroll } from './useGridScroll';
import type { GridZoom } from './useGridZoom';
import { useWeekViewProps } from './weekViewProps';

type Options = {
  calendar$: Observable<CalendarState>;
  geometry: () => GridGeometry;
  scroll: GridScroll;
  zoom: GridZoom;
  pager: Pager;
};

/**
 * A constant, so that the default rules keep their identity between renders.
 */
const noRules = () => ({});

/** Connects pointers and keys with the caller's handlers, and with the grid's own scrolling, zoom and paging. */
export const useGridHand = ({ calendar$, geometry, scroll, zoom, pager }: Options) => {
  const {
    blockRules = noRules,
    onBlockPress,
    onBlockDelete,
    onBlockLongPress,
    onTimeMove,
    onTimeResize,
    transformResize,
    pendingCreationTimes = [],
    onPendingCreationTimesChange: onPendingChange,
    selectsSeveralDays,
    minutePrecision,
  } = useWeekViewProps();
  // `onSelect` is undefined unless the caller handles pending creations. Otherwise the cells are
  // merged into spans, and each span carries `isDrawn` from the interaction. `swipe` and `release`
  // exist only while the pager is enabled.
  return useGridInteraction({
    calendar$,
    geometry,
    actions: {
      blockRules,
      onBlockPress,
      onBlockDelete,
      onBlockLongPress,
      onTimeMove,
      onTimeResize,
      transformResize,
      onSelect:
        onPendingChange &&
        ((cells, isDrawn) =>
          onPendingChange(spansOfCells(cells, minutePrecision).map((span) => ({ ...span, isDrawn })))),
      selectsSeveralDays,
      // The result tells whether anything was pending: an empty list gives false and calls no
      // handler, so the input can go on to mean something else.
      dismissPending: () => {
        if (pendingCreationTimes.length === 0) return false;
        onPendingChange?.([]);
        return true;
      },
      scrollTo: scroll.scrollTo,
      zoomTo: zoom.zoomTo,
      zoomEnd: zoom.zoomEnd,
      ...(pager.isEnabled && { swipe: pager.swipe, release: pager.release }),
    },
  });
};
