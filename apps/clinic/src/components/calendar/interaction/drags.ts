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

/** One drag, from picking something up to letting it go. */
export type Drag = {
  cursor: GridCursor;
  /** Updates the calendar's state while the pointer moves. Does nothing while the result would stay the same. */
  follow: (now: GridPlace) => void;
  /** Ends the drag; false if it changed nothing. */
  drop: (now: GridPlace) => boolean;
};

type Held = { block: PlacedBlock; id: string; at: GridPlace; isByFinger?: boolean };

/** Moves a place outside of some columns into the nearest one. */
const within = (place: GridPlace, first: number, last: number): GridPlace => ({
  ...place,
  column: Math.max(first, Math.min(place.column, last + 0.999)),
});

/** In points: a pointer that is only this far beyond the page's edge has slipped, and means the previewed day. */
const EDGE_SLIP = 12;
/**
 * In points: a finger that drops something this near to the end of the last day means the next page, since the screen
 * mostly ends there.
 */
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
  // The handles of a narrow block reach into the neighbouring days.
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
      // The handles follow the block to its new day.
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
  /** Whether the pointer has been in another cell. Until then it may be a press. */
  let hasLeft = false;
  const cellsTo = (now: GridPlace) => {
    // A pointer that strays into the next day while moving down still means this one.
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
