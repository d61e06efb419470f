import { useSyncExternalStore } from 'react';
import type { MovingNumber } from './movingNumber.web';

/** What a test says of two moving numbers; only a new answer draws anything anew. */
export const useIsPast = (
  test: (first: number, second: number) => boolean,
  first: MovingNumber,
  second: MovingNumber,
) =>
  useSyncExternalStore(
    (onChange) => {
      const stops = [first.follow(onChange), second.follow(onChange)];
      return () => {
        for (const stop of stops) stop();
      };
    },
    () => test(first.get(), second.get()),
  );
