import { blockHorizontalGeometry } from '../lanes';
import type { PlacedBlock } from '../pageLayout';
import type { GridGeometry } from './gridController.types';
import type { BlockMark, ViewportPoint } from './gridInput.types';

/** In columns from the start edge and in rows from midnight, with fractions, so that it stays right after zooming. */
export type GridPlace = { column: number; row: number };

/** The place under a point of the viewport, while the pages stand at `pagesAt`; if left out, they count as at rest. */
export const placeAt = (at: ViewportPoint, grid: GridGeometry, pagesAt = grid.slot): GridPlace => ({
  column:
    (grid.direction === 'rtl' ? grid.viewportWidth - at.x : at.x) / grid.cellWidth +
    (pagesAt - grid.slot) * grid.numColumns,
  row: grid.firstVisibleRow + (grid.scrollY + at.y) / grid.cellHeight,
});

/** The grid with cells of size 1, for functions that take points: a `GridPlace` is in cells already. */
export const inCells = (grid: GridGeometry) => ({ ...grid, cellWidth: 1, cellHeight: 1 });

/** The size of a block, and where a place lies on it, in points from the block's start edge and top. */
export const placeOnBlock = (place: GridPlace, block: PlacedBlock, grid: GridGeometry) => {
  const { cellWidth, cellHeight, minutePrecision } = grid;
  const { column: columnIndex, lane, from, to, span } = block;
  const { start, width } = blockHorizontalGeometry({
    cellWidth,
    columnIndex,
    laneIndex: lane.index,
    laneCount: lane.count,
    reservedCreateGutter: grid.createGutter,
  });
  const minuteHeight = cellHeight / minutePrecision;
  return {
    size: { width, height: Math.max((to - from) * minuteHeight, grid.minHeight?.(span) ?? 0) },
    point: { x: place.column * cellWidth - start, y: place.row * cellHeight - from * minuteHeight },
  };
};

/** The key of the fixed lane at a place; undefined in the free strip at the end of each day. */
export const laneAt = ({ column }: GridPlace, { lanes, cellWidth, createGutter }: GridGeometry) => {
  if (!lanes) return undefined;
  const { width } = blockHorizontalGeometry({
    cellWidth,
    columnIndex: 0,
    laneIndex: 0,
    laneCount: lanes.keys.length,
    reservedCreateGutter: createGutter,
  });
  return lanes.keys[Math.floor(((column - Math.floor(column)) * cellWidth) / width)];
};

export const findBlock = (layout: GridGeometry['layout'], mark: BlockMark | null): PlacedBlock | undefined =>
  mark ? layout[mark.column]?.find(({ span }) => span.id === mark.id) : undefined;

/** The uppermost block at a place: later blocks are drawn over earlier ones. */
export const findBlockAt = (place: GridPlace, grid: GridGeometry) =>
  grid.layout[Math.floor(place.column)]?.findLast((block) => {
    const { point, size } = placeOnBlock(place, block, grid);
    return point.x >= 0 && point.x < size.width && point.y >= 0 && point.y < size.height;
  });
