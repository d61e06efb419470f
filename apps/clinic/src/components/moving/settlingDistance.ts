import { SETTLE_SPRING } from './motion';

const PULL = Math.sqrt(SETTLE_SPRING.stiffness / SETTLE_SPRING.mass);
/** What is left of the way by then can't be seen. */
const SETTLED_MS = 500;

/** Where the spring has something that it drew from `distance` beside its target, and that had a speed by itself. */
export const settlingDistance = (distance: number, speed: number, ms: number) => {
  const seconds = ms / 1000;
  const left = (distance + (speed + PULL * distance) * seconds) * Math.exp(-PULL * seconds);
  const isBeyond = left * distance <= 0;
  return isBeyond || ms >= SETTLED_MS ? 0 : left;
};
