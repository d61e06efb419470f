import { type CellBox, dayTimeSpanToCellXY, selectionBoxToDayTimeSpan } from '../cells';
import { absoluteMinute, type DayTimeSpan } from '../dayTime';
import type { GridActions, GridGeometry } from './gridController.types';
import { rowAfter } from './moving';

export type Edge = 'start' | 'end';

const MIN_RESIZE_ROWS = 1;

/** Keeps a resized box within its day, and at least `minRows` long. */
export const restrictResizeToMinimum =
  (minRows: number, numRows: number) =>
  (box: CellBox, edge: Edge): CellBox => {
    const startY = Math.max(0, box.startY);
    const endY = Math.min(box.endY, numRows);
    if (box.startX !== box.endX) return { ...box, startY, endY };
    return edge === 'start'
      ? { ...box, startY: Math.min(startY, endY - minRows), endY }
      : { ...box, startY, endY: Math.max(endY, startY + minRows) };
  };

type Resize = { span: DayTimeSpan; edge: Edge; rows: number; grid: GridGeometry };

/** Resizes a span by moving one of its edges by some rows. That edge stays in its day; the other doesn't move. */
export const resize = ({ span, edge, rows, grid }: Resize, transformResize?: GridActions['transformResize']) => {
  const { minutePrecision, numRows, lastVisibleRow } = grid;
  const former = dayTimeSpanToCellXY(span, minutePrecision);
  const { startX, startY, endX, endY } = former;
  const pulled =
    edge === 'start'
      ? { ...former, startY: rowAfter(startY, rows, lastVisibleRow, grid) }
      : { ...former, endY: rowAfter(endY, rows, lastVisibleRow, grid) };
  // A span that was shorter than the minimum before may stay so.
  const restrict = transformResize ?? restrictResizeToMinimum(Math.min(MIN_RESIZE_ROWS, endY - startY), numRows);
  const box = { ...restrict(pulled, edge), startX, endX };
  // Only the moved edge is taken from the box: the other one need not lie on a line.
  const resized = { ...span, [edge]: selectionBoxToDayTimeSpan(box, minutePrecision)[edge] };
  const isChanged =
    (edge === 'start' ? box.startY !== startY : box.endY !== endY) &&
    absoluteMinute(resized.end) > absoluteMinute(resized.start);
  return { box, preview: isChanged ? resized : span, isChanged };
};
