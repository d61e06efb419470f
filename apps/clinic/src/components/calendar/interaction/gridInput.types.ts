import type { ViewProps } from 'react-native';
import type { BlockHandle } from '../affordances/handlePlaces';
import type { GridPointer } from '../calendarState';
import type { GridCell } from '../cells';

/** From the upper left corner of what is shown of the grid, hours and headers not counted. */
export type ViewportPoint = { x: number; y: number };

/** What opens beside a pointer needs to know where that is in the window. */
type WindowPoint = { x: number; y: number };

/** Which part of which block. */
export type BlockMark = { id: string; column: number };

export type GridCursor = 'default' | 'pointer' | 'move' | 'ns-resize';

/**
 * What a pointer does to the grid, told by one listener for all of it. A finger that sets out at once scrolls or
 * swipes; only one that rested first, or began at a handle, drags.
 */
export type GridListener = {
  /** A pointer comes down. It presses what lies under it now, also if that glides on until it is let go. */
  down: () => void;
  /** Whether a finger drags from here without having rested. */
  isHandle: (at: ViewportPoint) => boolean;
  /** A finger rested. False if what follows is no drag. */
  hold: (at: ViewportPoint, inWindow: WindowPoint) => boolean;
  /** A drag begins, and the pointer looks like this meanwhile; null if there is nothing to drag. */
  pick: (at: ViewportPoint, pointer: GridPointer) => GridCursor | null;
  drag: (at: ViewportPoint) => void;
  drop: (at: ViewportPoint) => void;
  /** Whatever goes on ends without a result. */
  cancel: () => void;
  tap: (at: ViewportPoint, pointer: GridPointer) => void;
  /** The second button of a mouse; false if there is no menu of ours. */
  menu: (at: ViewportPoint, inWindow: WindowPoint) => boolean;
  /** The keyboard, or a reader of the screen. */
  press: (block: BlockMark) => void;
  /** The keyboard deletes a block, or without one that whose handle it is at. */
  remove: (block: BlockMark | null) => void;
  /** The keyboard has come to a block, or left the grid. */
  reach: (block: BlockMark | null) => void;
  /** An arrow key on a handle: by how many days and rows. */
  step: (block: BlockMark, handle: BlockHandle, by: GridCell) => void;
  /** How far to the right since the finger came down. */
  swipe: (distance: number) => void;
  /** Points a second, to the right. */
  release: (velocity: number) => void;
  /** Since it began. */
  pinch: (scale: number, at: ViewportPoint) => void;
  pinchEnd: () => void;
  /** Null when the mouse left. */
  hover: (at: ViewportPoint | null) => GridCursor;
};

export type GridInputProps = ViewProps & {
  listener: GridListener;
  /** How far the area is scrolled. */
  scrollY: () => number;
  /** The keyboard passes over an area without blocks. */
  hasBlocks?: boolean;
};
