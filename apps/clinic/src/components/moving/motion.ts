/** How a box is changed after its layout. Only `height` causes another layout, of its content. */
export type Motion = {
  opacity?: number;
  x?: number;
  y?: number;
  scaleX?: number;
  scaleY?: number;
  height?: number;
};

export const GLIDE_MS = 200;

/** The spring that moves something to its place after a finger has released it. */
export const SETTLE_SPRING = { mass: 1, damping: 40, stiffness: 420, overshootClamping: true };
