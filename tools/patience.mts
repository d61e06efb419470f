/**
 * How long every test waits for what should come, whatever it waits with: only so does none fail where others pass. A
 * busy machine is late; what never comes fails all the same.
 */
export const PATIENCE_MS = 40_000;
