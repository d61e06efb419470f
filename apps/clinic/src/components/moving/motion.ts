/** How a box differs from where the layout put it. */
export type Motion = { opacity?: number; x?: number; y?: number; scaleX?: number };

export const GLIDE_MS = 200;
