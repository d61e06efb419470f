import { useEffect, useReducer, useRef } from 'react';

/** The rows are held no longer than this: a longer touch is no press. */
const LONGEST_PRESS_MS = 500;
/** In browsers, the click comes this soon after the finger was lifted. */
const CLICK_MS = 50;

/**
 * Freezes a list during a press: if its rows moved beneath the finger, the press would hit another one.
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
    // Mice cause no touch events, and phones no pointer events.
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
