import { SETTLE_SPRING } from './motion';

const PULL = Math.sqrt(SETTLE_SPRING.stiffness / SETTLE_SPRING.mass);
/** After this time, the remaining distance is invisible. */
const SETTLED_MS = 500;

/** The distance from the target after `ms`, for a critically damped spring that began at `distance` with `speed`. */
export const settlingDistance = (distance: number, speed: number, ms: number) => {
  const seconds = ms / 1000;
  const left = (distance + (speed + PULL * distance) * seconds) * Math.exp(-PULL * seconds);
  const isBeyond = left * distance <= 0;
  return isBeyond || ms >= SETTLED_MS ? 0 : left;
};
