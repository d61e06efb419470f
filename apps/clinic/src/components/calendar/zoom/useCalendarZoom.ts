import { useValue } from '@legendapp/state/react';
import { useCallback, useState } from 'react';
import {
  DEFAULT_ZOOM_CELL_HEIGHT,
  FIT_CELL_HEIGHT,
  MAX_ZOOM_CELL_HEIGHT,
  MIN_ZOOM_CELL_HEIGHT,
  renderedCellHeight,
  settledCellHeight,
  zoomInTarget,
  zoomOutTarget,
} from './cellHeights';
import { calendarCellHeight$ } from './zoomSettings';

const keep = (height: number) => calendarCellHeight$.set(height);

/** The zoom of a week view, by pinches and by buttons. The user's last zoom is remembered on the device. */
export const useCalendarZoom = () => {
  const storedHeight = useValue(calendarCellHeight$);
  const [fitHeight, onFitCellHeightChange] = useState(0);
  const shownHeight = renderedCellHeight(storedHeight, fitHeight);
  return {
    /** The `zoom` prop of `WeekView`. */
    zoom: {
      cellHeight: storedHeight,
      minCellHeight: MIN_ZOOM_CELL_HEIGHT,
      maxCellHeight: MAX_ZOOM_CELL_HEIGHT,
      onFitCellHeightChange,
      onCellHeightChange: useCallback((height: number) => keep(settledCellHeight(height, fitHeight)), [fitHeight]),
    },
    shownHeight,
    fitHeight,
    zoomIn: () => keep(zoomInTarget(shownHeight)),
    zoomOut: () => keep(zoomOutTarget(shownHeight, fitHeight)),
    reset: () => keep(DEFAULT_ZOOM_CELL_HEIGHT),
    fit: () => keep(FIT_CELL_HEIGHT),
  };
};
