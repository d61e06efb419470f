/** How a box differs from where the layout put it. A height lays out what is in it anew. */
export type Motion = {
  opacity?: number;
  x?: number;
  y?: number;
  scaleX?: number;
  scaleY?: number;
  height?: number;
};

export const GLIDE_MS = 200;

/** What a finger let go is drawn to its place by. */
export const SETTLE_SPRING = { mass: 1, damping: 40, stiffness: 420, overshootClamping: true };
