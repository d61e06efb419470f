import type { ViewProps } from 'react-native';
import type { BlockHandle } from '../affordances/handlePlaces';
import type { GridPointer } from '../calendarState';
import type { GridCell } from '../cells';

/** In points from the upper left corner of the visible part of the grid, without hours and headers. */
export type ViewportPoint = { x: number; y: number };

/** A place in the window, where a menu opens. */
type WindowPoint = { x: number; y: number };

/** A block, and the column of the part of it that is meant. */
export type BlockMark = { id: string; column: number };

export type GridCursor = 'default' | 'pointer' | 'move' | 'ns-resize';

/**
 * What pointers and keys do to a whole grid. A finger that moves at once scrolls or swipes; it drags only after a long
 * press, or from a handle.
 */
export type GridListener = {
  /** A pointer comes down. Its press is meant for what lies under it now, even if a gliding page moves that away. */
  down: () => void;
  /** Whether a finger drags from here at once, without a long press. */
  isHandle: (at: ViewportPoint) => boolean;
  /** A long press of a finger; false if no drag follows. */
  hold: (at: ViewportPoint, inWindow: WindowPoint) => boolean;
  /** A drag begins. Returns the cursor for it; null if there is nothing to drag. */
  pick: (at: ViewportPoint, pointer: GridPointer) => GridCursor | null;
  drag: (at: ViewportPoint) => void;
  drop: (at: ViewportPoint) => void;
  /** Ends the current drag without a result. */
  cancel: () => void;
  tap: (at: ViewportPoint, pointer: GridPointer) => void;
  /** A right click; false if the grid shows no menu of its own. */
  menu: (at: ViewportPoint, inWindow: WindowPoint) => boolean;
  /** The keyboard or a screen reader presses a block. */
  press: (block: BlockMark) => void;
  /** The keyboard deletes a block; null means the one whose handle has the focus. */
  remove: (block: BlockMark | null) => void;
  /** The keyboard focuses a block; null when it has left the grid. */
  reach: (block: BlockMark | null) => void;
  /** An arrow key on a handle; `by` is in days and rows. */
  step: (block: BlockMark, handle: BlockHandle, by: GridCell) => void;
  /** `distance` is how far the finger is to the right of where it came down. */
  swipe: (distance: number) => void;
  /** The finger ends a swipe; `velocity` is in points a second to the right. */
  release: (velocity: number) => void;
  /** `scale` is relative to the start of the pinch. */
  pinch: (scale: number, at: ViewportPoint) => void;
  pinchEnd: () => void;
  /** The mouse moves without a button; null when it left the grid. */
  hover: (at: ViewportPoint | null) => GridCursor;
};

export type GridInputProps = ViewProps & {
  listener: GridListener;
  scrollY: () => number;
  /** False where the keyboard has nothing to focus. */
  hasBlocks?: boolean;
};
