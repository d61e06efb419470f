import type { CellBox } from '../cells';
import { absoluteMinute, type DayTimeSpan, dayTimeAt, lastDayOf, MINUTES_OF_DAY, minuteOfDay } from '../dayTime';
import type { GridActions, GridGeometry } from './gridController.types';
import { rowAfter } from './moving';

export type Edge = 'start' | 'end';

const MIN_RESIZE_ROWS = 1;

/** Keeps what is resized within its day, and so many rows long. */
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

/** An end at midnight is the last line of its day. */
const boxOf = (span: DayTimeSpan, minutePrecision: number): CellBox => {
  const endX = lastDayOf(span);
  return {
    startX: span.start.day,
    startY: minuteOfDay(span.start) / minutePrecision,
    endX,
    endY: (absoluteMinute(span.end) - endX * MINUTES_OF_DAY) / minutePrecision,
  };
};

type Resize = { span: DayTimeSpan; edge: Edge; rows: number; grid: GridGeometry };

/** What becomes of a span of which one edge was pulled by so many rows. That edge stays in its day, the other where it is. */
export const resize = ({ span, edge, rows, grid }: Resize, transformResize?: GridActions['transformResize']) => {
  const { minutePrecision, numRows, lastVisibleRow } = grid;
  const former = boxOf(span, minutePrecision);
  const { startX, startY, endX, endY } = former;
  const pulled =
    edge === 'start'
      ? { ...former, startY: rowAfter(startY, rows, lastVisibleRow, grid) }
      : { ...former, endY: rowAfter(endY, rows, lastVisibleRow, grid) };
  // What was shorter before may stay so.
  const restrict = transformResize ?? restrictResizeToMinimum(Math.min(MIN_RESIZE_ROWS, endY - startY), numRows);
  const box = { ...restrict(pulled, edge), startX, endX };
  const at = (day: number, row: number) => dayTimeAt(day, Math.round(row * minutePrecision));
  const resized = edge === 'start' ? { ...span, start: at(startX, box.startY) } : { ...span, end: at(endX, box.endY) };
  const isChanged =
    (edge === 'start' ? box.startY !== startY : box.endY !== endY) &&
    absoluteMinute(resized.end) > absoluteMinute(resized.start);
  return { box, preview: isChanged ? resized : span, isChanged };
};
