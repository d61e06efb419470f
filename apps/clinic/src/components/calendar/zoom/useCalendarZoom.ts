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

/** Zooms a week view with its fingers and with buttons, as the user left it on this device. */
export const useCalendarZoom = () => {
  const storedHeight = useValue(calendarCellHeight$);
  const [fitHeight, onFitCellHeightChange] = useState(0);
  const shownHeight = renderedCellHeight(storedHeight, fitHeight);
  return {
    /** For the week view. */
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
