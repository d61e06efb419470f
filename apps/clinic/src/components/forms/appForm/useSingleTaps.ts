import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';

const DOUBLE_TAP_MS = 500;

/** In browsers, `detail` counts the clicks of a double click. */
const isCountedAsFirst = (event?: GestureResponderEvent) => (event?.nativeEvent as { detail?: number })?.detail === 1;

type Options = {
  /** For steps that people may pass quickly: in browsers, only the second click of a double click is ignored. */
  areQuickOnesMeant?: boolean;
};

/** Ignores the second tap of a double tap, which would press the button that the next step has in the same place. */
export const useSingleTaps = ({ areQuickOnesMeant = false }: Options = {}) => {
  const leftAt = useRef(0);
  const tap = (press: () => unknown) => (event?: GestureResponderEvent) => {
    if ((areQuickOnesMeant && isCountedAsFirst(event)) || Date.now() - leftAt.current >= DOUBLE_TAP_MS) void press();
  };
  /** For buttons that lead to another step; `press` returns false if the step has not changed. */
  const leave = (press: () => unknown) =>
    tap(async () => {
      if ((await press()) !== false) leftAt.current = Date.now();
    });
  return { tap, leave };
};
