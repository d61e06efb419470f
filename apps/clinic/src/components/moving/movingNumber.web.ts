import { useState } from 'react';
import { GLIDE_MS } from './motion';
import { settlingDistance } from './settlingDistance';

const FRAME_MS = 16;

const createMovingNumber = (initial: number) => {
  const followers = new Set<() => void>();
  let value = initial;
  let travel = 0;
  const write = (next: number) => {
    if (next === value) return;
    value = next;
    for (const follow of followers) follow();
  };
  /** `distance` returns how far from the target the number is after some milliseconds. */
  const travelTo = (target: number, distance: (ms: number) => number) => {
    const own = ++travel;
    if (target === value) return;
    let start: number | undefined;
    const step = (now: number) => {
      // A later animation has taken over.
      if (own !== travel) return;
      // Starts with the first frame: slow rendering before that, as of a new page, must not make the number jump.
      start ??= now - FRAME_MS;
      const left = distance(now - start);
      write(target + left);
      if (left !== 0) requestAnimationFrame(step);
    };
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) write(target);
    else requestAnimationFrame(step);
  };
  return {
    get: () => value,
    set: (next: number) => {
      travel++;
      write(next);
    },
    glideTo: (target: number) => {
      const whole = value - target;
      travelTo(target, (ms) => whole * (1 - Math.min(1, ms / GLIDE_MS)) ** 3);
    },
    settleAt: (target: number, speed: number) => {
      const whole = value - target;
      travelTo(target, (ms) => settlingDistance(whole, speed, ms));
    },
    follow: (follower: () => void) => {
      followers.add(follower);
      return () => void followers.delete(follower);
    },
  };
};
export type MovingNumber = ReturnType<typeof createMovingNumber>;

export const useMovingNumber = (initial: number): MovingNumber => useState(() => createMovingNumber(initial))[0];

export const glideTo = (number: MovingNumber, target: number) => number.glideTo(target);

export const settleAt = (number: MovingNumber, target: number, speed = 0) => number.settleAt(target, speed);
