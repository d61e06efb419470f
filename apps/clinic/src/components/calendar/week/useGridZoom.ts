import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useMovingNumber } from '#/components/moving/movingNumber';
import type { ZoomProps } from '../weekView.types';
import { hideFarBlocks } from './hideFarBlocks';
import type { ShownRows } from './shownRows';
import type { GridScroll } from './useGridScroll';

/** Blocks this far out of view, in points, are laid out too: short ones are drawn higher than they last. */
const MARGIN = 100;

type Options = { zoom: ZoomProps; rows: ShownRows; viewportHeight: number; scroll: GridScroll };

/**
 * The height of the rows: the stored one, and during a pinch the current one, which resizes the grid without rendering
 * it again. Whatever changes the height or the shown hours, the same time stays in view.
 */
export const useGridZoom = ({ zoom, rows: { first, last, numRows }, viewportHeight, scroll }: Options) => {
  const { cellHeight: stored, minCellHeight, maxCellHeight, onCellHeightChange, onFitCellHeightChange } = zoom;
  const fitting = viewportHeight / (last - first);
  // The grid is at least as high as its viewport.
  const cellHeight = stored > 0 ? Math.max(fitting, Math.min(stored, maxCellHeight)) : fitting;
  const liveCellHeight = useMovingNumber(cellHeight);
  const [isZooming, setIsZooming] = useState(false);
  // The current height is kept here too: on phones, reading the animated value asks another thread, which is slow.
  const drawn = useRef({ first, cellHeight });
  /** The place between the fingers, in rows since midnight, and the height of a row when the pinch began. */
  const held = useRef<{ row: number; height: number }>(undefined);
  /** The first step of a zoom. It waits until the neighbouring pages are hidden, so that these aren't laid out anew. */
  const firstStep = useRef<() => void>(undefined);
  const farBlocks = useRef<ReturnType<typeof hideFarBlocks>>(undefined);

  useEffect(() => onFitCellHeightChange?.(fitting), [fitting, onFitCellHeightChange]);

  const rowAt = (y: number) => drawn.current.first + (scroll.getOffset() + y) / drawn.current.cellHeight;
  const bringTo = (y: number, row: number, height: number) => {
    drawn.current = { first, cellHeight: height };
    const furthest = (last - first) * height - viewportHeight;
    const top = Math.max(0, Math.min((row - first) * height - y, furthest));
    const percentAt = (place: number) => (100 * (first + place / height)) / numRows;
    farBlocks.current?.keep(percentAt(top - MARGIN), percentAt(top + viewportHeight + MARGIN));
    liveCellHeight.set(height);
    scroll.scrollTo(top);
  };

  const takeFirstStep = () => {
    firstStep.current?.();
    firstStep.current = undefined;
  };

  useLayoutEffect(() => {
    if (!isZooming) return;
    const hidden = hideFarBlocks(scroll.scrolled.ref.current);
    farBlocks.current = hidden;
    return () => {
      farBlocks.current = undefined;
      hidden.end();
    };
  }, [isZooming, scroll]);

  useLayoutEffect(() => {
    if (isZooming) takeFirstStep();
    const isThere = drawn.current.cellHeight === cellHeight && drawn.current.first === first;
    if (!isZooming && !isThere) bringTo(viewportHeight / 2, rowAt(viewportHeight / 2), cellHeight);
  });

  return {
    cellHeight,
    liveCellHeight,
    getCellHeight: () => drawn.current.cellHeight,
    isZooming,
    zoomTo: (height: number, focalY: number) => {
      const step = () => {
        held.current ??= { row: rowAt(focalY), height: drawn.current.cellHeight };
        // Rows that are already below the minimum, as where the whole day fits into the viewport, must not jump up.
        const least = Math.max(fitting, Math.min(minCellHeight, held.current.height));
        bringTo(focalY, held.current.row, Math.min(Math.max(height, least), maxCellHeight));
      };
      if (isZooming) return step();
      firstStep.current = step;
      setIsZooming(true);
    },
    zoomEnd: () => {
      takeFirstStep();
      held.current = undefined;
      setIsZooming(false);
      onCellHeightChange?.(drawn.current.cellHeight);
    },
  };
};
export type GridZoom = ReturnType<typeof useGridZoom>;
