import { useEffect, useEffectEvent } from 'react';
import { type KeyPress, keyboard } from '#/device/keyboard';

const STEPS: Readonly<Record<string, number>> = { ArrowLeft: 1, ArrowRight: -1 };
const ignore = () => {};

/** Turns pages with the arrow keys, wherever the focus is; the pages themselves and their dots do so on their own. */
export const usePageKeys = (isOpen: boolean, turn: (step: number) => void): void => {
  const press = useEffectEvent(({ key, defaultPrevented, altKey, ctrlKey, metaKey }: KeyPress) => {
    const step = STEPS[key];
    if (step && !defaultPrevented && !altKey && !ctrlKey && !metaKey) turn(step);
  });
  useEffect(() => {
    if (!isOpen) return;
    return keyboard.listen?.({ onDown: (key) => press(key), onUp: ignore, onLeave: ignore });
  }, [isOpen]);
};
