import { useState } from 'react';
import { GLIDE_MS } from './motion';

const createMovingNumber = (initial: number) => {
  const followers = new Set<() => void>();
  let value = initial;
  let glide = 0;
  const write = (next: number) => {
    if (next === value) return;
    value = next;
    for (const follow of followers) follow();
  };
  return {
    get: () => value,
    set: (next: number) => {
      glide++;
      write(next);
    },
    glideTo: (target: number) => {
      const own = ++glide;
      if (target === value) return;
      const from = value;
      const start = performance.now();
      const step = (now: number) => {
        // A later one has taken over.
        if (own !== glide) return;
        const left = 1 - Math.min(1, Math.max(0, (now - start) / GLIDE_MS));
        write(target + (from - target) * left ** 3);
        if (left > 0) requestAnimationFrame(step);
      };
      if (matchMedia('(prefers-reduced-motion: reduce)').matches) write(target);
      else requestAnimationFrame(step);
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
