import { useEffect, useReducer, useRef } from 'react';

/** Whoever holds a row down for longer scrolls, or thinks twice. */
const LONGEST_PRESS_MS = 500;
/** Browsers tell of a click right after the finger has gone. */
const CLICK_MS = 50;

/**
 * Keeps a list as it is while somebody presses it: a row that moved away beneath the finger would take the press along.
 *
 *     const { rows, listKey, pressProps } = useHeldRows({ rows, listKey });
 */
export const useHeldRows = <Shown extends { rows: readonly unknown[]; listKey: string }>(shown: Shown) => {
  const latest = useRef(shown);
  latest.current = shown;
  const held = useRef(shown);
  const release = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [, showLatest] = useReducer((count: number) => count + 1, 0);
  if (release.current === undefined) held.current = shown;
  useEffect(() => () => clearTimeout(release.current), []);

  const holdFor = (duration: number) => {
    clearTimeout(release.current);
    release.current = setTimeout(() => {
      release.current = undefined;
      const { rows, listKey } = latest.current;
      if (rows !== held.current.rows || listKey !== held.current.listKey) showLatest();
    }, duration);
  };
  const begin = () => holdFor(LONGEST_PRESS_MS);
  const end = () => holdFor(CLICK_MS);
  return {
    ...held.current,
    // Mice know no touches, and phones no pointers.
    pressProps: {
      onPointerDown: begin,
      onPointerUp: end,
      onPointerCancel: end,
      onTouchStart: begin,
      onTouchEnd: end,
      onTouchCancel: end,
    },
  };
};
