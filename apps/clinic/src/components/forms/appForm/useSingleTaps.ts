import { useRef } from 'react';

const DOUBLE_TAP_MS = 500;

/** Where one step has a button, the next has another: the second tap of a double tap was not meant for it. */
export const useSingleTaps = () => {
  const leftAt = useRef(0);
  const tap = (press: () => unknown) => () => {
    if (Date.now() - leftAt.current >= DOUBLE_TAP_MS) void press();
  };
  /** For the buttons that lead to another step; those that answer false have stayed. */
  const leave = (press: () => unknown) =>
    tap(async () => {
      if ((await press()) !== false) leftAt.current = Date.now();
    });
  return { tap, leave };
};
