import { createEdgeScrolling } from '#/components/scrolling/createEdgeScrolling';
import { type BlockHandle, handleAt } from '../affordances/handlePlaces';
import type { GridPointer } from '../calendarState';
import { pointToCell } from '../cells';
import type { PlacedBlock } from '../pageLayout';
import { type Drag, type Grid, moveBlock, resizeBlock, selectCells } from './drags';
import type { GridListener, ViewportPoint } from './gridInput.types';
import { findBlock, findBlockAt, type GridPlace, inCells, laneAt, placeAt, placeOnBlock } from './gridPlaces';
import { PRESS_DISTANCE } from './pressLimits';
import { halfHourAt } from './selecting';
import { dragSnapRows } from './snapping';

/** Runs a callback before the next frame, with the time in milliseconds, as `requestAnimationFrame` does. */
type OnNextFrame = (step: (now: number) => void) => void;

const isSame = (one: object | null, other: object | null) => JSON.stringify(one) === JSON.stringify(other);

type Grip = { block: PlacedBlock; handle: BlockHandle | null };

/**
 * Translates pointer events into actions, by what lies under the pointer. Updates `CalendarState` meanwhile, and calls
 * the calendar's owner at the end.
 */
export const createGridController = (grid: Grid, onNextFrame: OnNextFrame = requestAnimationFrame): GridListener => {
  const { geometry, actions, calendar$ } = grid;
  let drag: Drag | null = null;
  let pointerAt: ViewportPoint = { x: 0, y: 0 };
  /** Where the mouse was pressed, while it has hardly moved since; null after that, and for fingers. */
  let pressedAt: ViewportPoint | null = null;
  /** The position of the pages when the pointer came down; undefined means that they are at rest. */
  let pagesAt: number | undefined;
  /** The height of a row when a pinch began. */
  let pinchedFrom: number | null = null;

  const pressedPlace = (at: ViewportPoint) => placeAt(at, geometry(), pagesAt);

  /** While the mouse only trembles, the place is that of the press, though the page glides on under it. */
  const draggedPlace = (at: ViewportPoint) => {
    if (pressedAt && Math.hypot(at.x - pressedAt.x, at.y - pressedAt.y) > PRESS_DISTANCE) pressedAt = null;
    return pressedAt ? pressedPlace(at) : placeAt(at, geometry());
  };

  /** A page that is just leaving beside the shown one has nothing to select. */
  const canSelect = ({ column }: GridPlace) =>
    actions().onSelect !== undefined && column >= 0 && column < geometry().numColumns;

  const gripOf = (block: PlacedBlock | undefined, place: GridPlace, pointer: GridPointer): Grip | null => {
    if (!block) return null;
    const { point, size } = placeOnBlock(place, block, geometry());
    return { block, handle: handleAt(point, size, pointer === 'mouse' ? 'desktop' : 'touch') };
  };

  /**
   * What lies under the pointer. The handles of the chosen block extend over its neighbours: there a finger hits the
   * handle, a mouse the neighbour.
   */
  const gripAt = (place: GridPlace, pointer: GridPointer): Grip | null => {
    const { layout } = geometry();
    const chosen = gripOf(findBlock(layout, calendar$.chosenBlock.peek()), place, pointer);
    const under = findBlockAt(place, geometry());
    if (chosen?.handle && (pointer !== 'mouse' || !under)) return chosen;
    if (pointer === 'mouse') return gripOf(under, place, pointer);
    return under ? { block: under, handle: null } : null;
  };

  /** What a drag by this grip would change: an edge, the whole block, or nothing. */
  const dragged = ({ block, handle }: Grip, pointer: GridPointer): BlockHandle | null => {
    const { isReadOnly, isMovable = true, isResizable = true } = actions().blockRules(block.span);
    if (isReadOnly || block.span.id === undefined) return null;
    const isEdge = (handle === 'start' && block.startsHere) || (handle === 'end' && block.endsHere);
    if (isEdge && isResizable) return handle;
    return isMovable && (pointer === 'mouse' || handle === 'move') ? 'move' : null;
  };

  const begin = (place: GridPlace, pointer: GridPointer): Drag | null => {
    const grip = gripAt(place, pointer);
    if (!grip) return canSelect(place) ? selectCells(grid, place) : null;
    const handle = dragged(grip, pointer);
    const { block } = grip;
    const { id } = block.span;
    if (!handle || id === undefined) return null;
    const held = { block, id, at: place, isByFinger: pointer !== 'mouse' };
    return handle === 'move' ? moveBlock(grid, held) : resizeBlock(grid, held, handle);
  };

  const end = () => {
    drag = null;
    calendar$.assign({ moveTargetCell: null, resizeTargetCell: null, selectedCells: null });
  };

  const keepScrolling = (own: Drag) => {
    const scrollAt = createEdgeScrolling();
    const step = (now: number) => {
      if (drag !== own) return;
      const { viewportHeight, scrollY: from, firstVisibleRow, lastVisibleRow, cellHeight } = geometry();
      const contentHeight = (lastVisibleRow - firstVisibleRow) * cellHeight;
      const scrollY = scrollAt(pointerAt.y, { viewportHeight, scrollY: from, contentHeight }, now);
      if (scrollY !== null) actions().scrollTo(scrollY);
      own.follow(draggedPlace(pointerAt));
      onNextFrame(step);
    };
    onNextFrame(step);
  };

  /** Shows the handles to the mouse or the keyboard, unless the block is read-only. */
  const choose = (block: PlacedBlock | undefined) => {
    const { id } = block?.span ?? {};
    const isOpen = block !== undefined && id !== undefined && !actions().blockRules(block.span).isReadOnly;
    const mark = isOpen ? { id, column: block.column, isByFinger: false } : null;
    if (!isSame(calendar$.chosenBlock.peek(), mark)) calendar$.chosenBlock.set(mark);
    return isOpen;
  };

  const showHandles = ({ span: { id }, column }: PlacedBlock) => {
    if (id !== undefined) calendar$.chosenBlock.set({ id, column, isByFinger: true });
  };

  const press = (block: PlacedBlock | undefined, pointer?: GridPointer) => {
    if (!block || actions().blockRules(block.span).isReadOnly) return;
    const { onBlockPress } = actions();
    if (onBlockPress) onBlockPress(block.span);
    else if (pointer && pointer !== 'mouse') showHandles(block);
  };

  const tap = (at: ViewportPoint, pointer: GridPointer) => {
    if (actions().dismissPending?.()) return;
    const place = pressedPlace(at);
    const grip = gripAt(place, pointer);
    const chosen = findBlock(geometry().layout, calendar$.chosenBlock.peek());
    if (pointer !== 'mouse' && chosen) {
      // A press beside the chosen block only hides its handles.
      calendar$.chosenBlock.set(null);
      if (grip?.block.span.id !== chosen.span.id) return;
    }
    if (grip) return press(grip.block, pointer);
    calendar$.hoveredCell.set(null);
    if (canSelect(place)) actions().onSelect?.(halfHourAt(place, geometry()), false);
  };

  return {
    down: () => {
      pagesAt = geometry().getPagesAt();
    },
    isHandle: (at) => {
      const grip = gripAt(pressedPlace(at), 'touch');
      return Boolean(grip?.handle && dragged(grip, 'touch'));
    },

    hold: (at, inWindow) => {
      // By now, pages that were gliding have come to rest.
      pagesAt = undefined;
      const place = pressedPlace(at);
      const block = findBlockAt(place, geometry());
      if (!block) {
        calendar$.chosenBlock.set(null);
        return canSelect(place);
      }
      const { span } = block;
      if (actions().blockRules(span).isReadOnly) return false;
      showHandles(block);
      actions().onBlockLongPress?.(span, inWindow);
      return false;
    },

    pick: (at, pointer) => {
      const place = pressedPlace(at);
      drag = begin(place, pointer);
      if (!drag) return null;
      pointerAt = at;
      pressedAt = pointer === 'mouse' ? at : null;
      calendar$.hoveredCell.set(null);
      drag.follow(place);
      keepScrolling(drag);
      return drag.cursor;
    },
    drag: (at) => {
      pointerAt = at;
      drag?.follow(draggedPlace(at));
    },
    drop: (at) => {
      const dropped = drag;
      end();
      const isDone = dropped?.drop(draggedPlace(at));
      // A hurried click moves the mouse a little, but is still a press.
      if (isDone === false && pressedAt) tap(pressedAt, 'mouse');
    },
    cancel: () => {
      if (drag) end();
      else calendar$.chosenBlock.set(null);
    },

    tap,
    press: (mark) => press(findBlock(geometry().layout, mark)),
    remove: (mark) => {
      const block = findBlock(geometry().layout, mark ?? calendar$.chosenBlock.peek());
      if (block && !actions().blockRules(block.span).isReadOnly) actions().onBlockDelete?.(block.span);
    },
    reach: (mark) => {
      // A long press of one block takes the focus from another: the handles that it has shown must stay.
      if (!mark && calendar$.chosenBlock.peek()?.isByFinger) return;
      choose(findBlock(geometry().layout, mark));
    },
    step: (mark, handle, by) => {
      const { layout, cellHeight, minutePrecision } = geometry();
      const block = findBlock(layout, mark);
      if (!block || dragged({ block, handle }, 'touch') !== handle) return;
      // A column's middle, so that the block moves from the middle of its day to that of another.
      const at = { column: mark.column + 0.5, row: 0 };
      const held = { block, id: mark.id, at };
      const row = by.row * dragSnapRows(cellHeight, minutePrecision);
      const stepped = handle === 'move' ? moveBlock(grid, held) : resizeBlock(grid, held, handle);
      stepped.drop({ column: at.column + by.column, row });
    },
    menu: (at, inWindow) => {
      const grid = geometry();
      const block = findBlockAt(placeAt(at, grid, grid.getPagesAt()), grid);
      const { onBlockLongPress, blockRules } = actions();
      if (!block || !onBlockLongPress || blockRules(block.span).isReadOnly) return false;
      onBlockLongPress(block.span, inWindow);
      return true;
    },

    swipe: (distance) => actions().swipe?.(distance),
    release: (velocity) => actions().release?.(velocity),
    pinch: (scale, at) => {
      pinchedFrom ??= geometry().cellHeight;
      actions().zoomTo(pinchedFrom * scale, at.y);
    },
    pinchEnd: () => {
      pinchedFrom = null;
      actions().zoomEnd();
    },

    hover: (at) => {
      if (!at) {
        calendar$.assign({ pointer: null, hoveredCell: null, chosenBlock: null });
        return 'default';
      }
      const place = placeAt(at, geometry());
      calendar$.pointer.set({ x: place.column * geometry().cellWidth, y: place.row * geometry().cellHeight });
      const grip = gripAt(place, 'mouse');
      const isFree = !grip && canSelect(place);
      const cell = isFree
        ? { ...pointToCell({ x: place.column, y: place.row }, inCells(geometry())), lane: laneAt(place, geometry()) }
        : null;
      if (!isSame(calendar$.hoveredCell.peek(), cell)) calendar$.hoveredCell.set(cell);

      const isOpen = choose(grip?.block);
      const handle = grip?.handle && dragged(grip, 'mouse');
      if (handle) return handle === 'move' ? 'move' : 'ns-resize';
      return isFree || isOpen ? 'pointer' : 'default';
    },
  };
};
