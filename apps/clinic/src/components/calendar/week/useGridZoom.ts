import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useMovingNumber } from '../../moving/movingNumber';
import type { ZoomProps } from '../weekView.types';
import type { GridScroll } from './useGridScroll';

type Options = { zoom: ZoomProps; rowCount: number; viewportHeight: number; scroll: GridScroll };

/** The height of the rows: the stored one, and the one under two fingers, which moves the grid without drawing it anew. */
export const useGridZoom = ({ zoom, rowCount, viewportHeight, scroll }: Options) => {
  const { cellHeight: stored, minCellHeight, maxCellHeight, onCellHeightChange, onFitCellHeightChange } = zoom;
  const fitting = viewportHeight / rowCount;
  // The grid never ends above the end of its window.
  const cellHeight = stored > 0 ? Math.max(fitting, Math.min(stored, maxCellHeight)) : fitting;
  const liveCellHeight = useMovingNumber(cellHeight);
  const [isZooming, setIsZooming] = useState(false);
  /** The place under the fingers, in rows. */
  const held = useRef<number>(undefined);

  useEffect(() => onFitCellHeightChange?.(fitting), [fitting, onFitCellHeightChange]);

  const moveTo = (height: number, focalY: number) => {
    held.current ??= (scroll.getOffset() + focalY) / liveCellHeight.get();
    liveCellHeight.set(height);
    scroll.scrollTo(Math.max(0, held.current * height - focalY));
  };

  useLayoutEffect(() => {
    if (isZooming || liveCellHeight.get() === cellHeight) return;
    moveTo(cellHeight, viewportHeight / 2);
    held.current = undefined;
  });

  return {
    cellHeight,
    liveCellHeight,
    isZooming,
    zoomTo: (height: number, focalY: number) => {
      setIsZooming(true);
      moveTo(Math.min(Math.max(height, minCellHeight, fitting), maxCellHeight), focalY);
    },
    zoomEnd: () => {
      held.current = undefined;
      setIsZooming(false);
      onCellHeightChange?.(liveCellHeight.get());
    },
  };
};
export type GridZoom = ReturnType<typeof useGridZoom>;
