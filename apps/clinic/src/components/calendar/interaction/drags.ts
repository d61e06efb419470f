import type { Observable } from '@legendapp/state';
import type { CalendarState } from '../calendarState';
import { absoluteMinute, beginAt, minuteOfDay } from '../dayTime';
import type { PlacedBlock } from '../pageLayout';
import type { GridActions, GridGeometry } from './gridController.types';
import type { GridCursor } from './gridInput.types';
import type { GridPlace } from './gridPlaces';
import { rowsOf, startAfter } from './moving';
import { type Edge, resize } from './resizing';
import { cellsBetween, halfHourAt } from './selecting';

export type Grid = {
  geometry: () => GridGeometry;
  actions: () => GridActions;
  calendar$: Observable<CalendarState>;
};

/** What a pointer does between picking something up and letting it go. */
export type Drag = {
  cursor: GridCursor;
  /** Tells the calendar's state where the pointer has come to; what changes nothing there draws nothing. */
  follow: (now: GridPlace) => void;
  /** False if all stays as it was. */
  drop: (now: GridPlace) => boolean;
};

type Held = { block: PlacedBlock; id: string; at: GridPlace; isByFinger?: boolean };

/** What lies beside some columns counts as the edge of the nearest one. */
const within = (place: GridPlace, first: number, last: number): GridPlace => ({
  ...place,
  column: Math.max(first, Math.min(place.column, last + 0.999)),
});

/** In points: who is so little beyond the edge of the page has only slipped, and means the day that the preview shows. */
const EDGE_SLIP = 12;
/** In points: the last day mostly ends where the screen does, and no finger can go beyond that. */
const LAST_EDGE = 16;

const droppedAt = (place: GridPlace, grid: GridGeometry, isByFinger: boolean) => {
  if (isByFinger && place.column > grid.numColumns - LAST_EDGE / grid.cellWidth)
    return { ...place, column: Math.max(place.column, grid.numColumns) };
  const slip = EDGE_SLIP / grid.cellWidth;
  return place.column > -slip && place.column < grid.numColumns + slip ? within(place, 0, grid.numColumns - 1) : place;
};

export const moveBlock = (
  { geometry, actions, calendar$ }: Grid,
  { block: { span, column }, id, at, isByFinger = false }: Held,
): Drag => {
  // The handles of a narrow block reach into the days beside it.
  const held = within(at, column, column);
  const { staysInDay } = actions().blockRules(span);
  const startAt = (now: GridPlace, grid: GridGeometry) =>
    startAfter(span, held, now, grid, staysInDay ? rowsOf(span, grid) : undefined);
  return {
    cursor: 'move',
    follow: (now) => {
      const grid = geometry();
      const start = startAt(within(now, 0, grid.numColumns - 1), grid);
      const former = calendar$.moveTargetCell.peek();
      if (former && absoluteMinute(former.preview.start) === absoluteMinute(start)) return;
      const targetCell = { column: start.day, row: Math.floor(minuteOfDay(start) / grid.minutePrecision) };
      calendar$.moveTargetCell.set({ id, span, targetCell, preview: beginAt(span, start) });
    },
    drop: (now) => {
      const grid = geometry();
      const start = startAt(staysInDay ? within(now, 0, grid.numColumns - 1) : droppedAt(now, grid, isByFinger), grid);
      if (absoluteMinute(start) === absoluteMinute(span.start)) return false;
      // The handles go with it.
      const chosen = calendar$.chosenBlock.peek();
      if (chosen) calendar$.chosenBlock.set({ ...chosen, column: column + start.day - span.start.day });
      actions().onTimeMove?.(id, start, span);
      return true;
    },
  };
};

export const resizeBlock = (
  { geometry, actions, calendar$ }: Grid,
  { block: { span }, id, at }: Held,
  edge: Edge,
): Drag => {
  const resizeTo = (now: GridPlace) =>
    resize({ span, edge, rows: now.row - at.row, grid: geometry() }, actions().transformResize);
  return {
    cursor: 'ns-resize',
    follow: (now) => {
      const { box, preview } = resizeTo(now);
      const former = calendar$.resizeTargetCell.peek()?.targetCellSize;
      if (former?.startY === box.startY && former.endY === box.endY) return;
      calendar$.resizeTargetCell.set({ id, span, edge, targetCellSize: box, preview });
    },
    drop: (now) => {
      const { preview, isChanged } = resizeTo(now);
      if (isChanged) actions().onTimeResize?.(id, preview, span);
      return isChanged;
    },
  };
};

export const selectCells = ({ geometry, actions, calendar$ }: Grid, at: GridPlace): Drag => {
  /** Until the pointer has been in another cell, it may just as well have been a press. */
  let hasLeft = false;
  const cellsTo = (now: GridPlace) => {
    // Who strays into the next day while pulling down means this one.
    const end = actions().selectsSeveralDays ? now : { ...now, column: at.column };
    const cells = cellsBetween(at, end, geometry());
    hasLeft ||= cells.length > 1;
    return hasLeft ? cells : halfHourAt(at, geometry());
  };
  return {
    cursor: 'default',
    follow: (now) => {
      const cells = cellsTo(now);
      const former = calendar$.selectedCells.peek();
      const isSame =
        former?.length === cells.length &&
        [0, -1].every((end) => {
          const [one, other] = [former.at(end), cells.at(end)];
          return one?.column === other?.column && one?.row === other?.row;
        });
      if (!isSame) calendar$.selectedCells.set(cells);
    },
    drop: (now) => {
      const cells = cellsTo(now);
      actions().onSelect?.(cells, hasLeft);
      return true;
    },
  };
};
