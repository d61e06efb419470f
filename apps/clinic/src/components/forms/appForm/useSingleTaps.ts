import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';

const DOUBLE_TAP_MS = 500;

/** Browsers count the presses of a double one. */
const isCountedAsFirst = (event?: GestureResponderEvent) => (event?.nativeEvent as { detail?: number })?.detail === 1;

type Options = {
  /** For steps that people may pass without a look: a press of its own is meant, however soon it comes. */
  areQuickOnesMeant?: boolean;
};

/** Where one step has a button, the next has another: the second tap of a double tap was not meant for it. */
export const useSingleTaps = ({ areQuickOnesMeant = false }: Options = {}) => {
  const leftAt = useRef(0);
  const tap = (press: () => unknown) => (event?: GestureResponderEvent) => {
    if ((areQuickOnesMeant && isCountedAsFirst(event)) || Date.now() - leftAt.current >= DOUBLE_TAP_MS) void press();
  };
  /** For the buttons that lead to another step; those that answer false have stayed. */
  const leave = (press: () => unknown) =>
    tap(async () => {
      if ((await press()) !== false) leftAt.current = Date.now();
    });
  return { tap, leave };
};
