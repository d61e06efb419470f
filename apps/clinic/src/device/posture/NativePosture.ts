/** How a device reports its hinge. */
export type NativePosture = {
  /** Null where a device doesn't say. */
  isFoldable: boolean | null;
  /** "HALF_OPENED" while it is half folded. */
  state: string;
  orientation: string;
  /** The hinge splits the screen into two. */
  isSeparating: boolean;
  occlusionType: string;
};

export const UNKNOWN_POSTURE: NativePosture = {
  isFoldable: false,
  state: 'UNKNOWN',
  orientation: 'UNKNOWN',
  isSeparating: false,
  occlusionType: 'NONE',
};
