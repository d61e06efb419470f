import { useEffect } from 'react';

const LONGEST_DOUBLE_PRESS_MS = 500;

/** Whoever presses twice means the button that closed the layer, not what comes to light beneath it. */
export const useSecondPress = (isOpen: boolean) =>
  useEffect(() => {
    if (!isOpen) return;
    return () => {
      const drop = (event: MouseEvent) => {
        if (event.detail < 2) return;
        event.preventDefault();
        event.stopImmediatePropagation();
      };
      window.addEventListener('click', drop, true);
      setTimeout(() => window.removeEventListener('click', drop, true), LONGEST_DOUBLE_PRESS_MS);
    };
  }, [isOpen]);
