import { useSyncExternalStore } from 'react';
import type { MovingNumber } from './movingNumber.web';

/** The result of a test on two moving numbers. Only a new result causes a render. */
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
