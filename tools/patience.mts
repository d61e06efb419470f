/**
 * How long tests wait for something to happen, whichever function they wait with. It is long because a busy machine is
 * late; what never happens fails all the same.
 */
export const PATIENCE_MS = 40_000;
