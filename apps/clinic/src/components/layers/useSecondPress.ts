import { type MouseEvent, useLayoutEffect, useRef } from 'react';

const LONGEST_DOUBLE_PRESS_MS = 500;
const REACH = 25;

type Press = Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY'>;
let lastPress: Press | undefined;
let lastClosedAt = Number.NEGATIVE_INFINITY;
window.addEventListener(
  'pointerdown',
  (event) => {
    lastPress = event;
  },
  true,
);
window.addEventListener(
  'click',
  (event) => {
    if (event.detail < 2 || Date.now() - lastClosedAt > LONGEST_DOUBLE_PRESS_MS) return;
    // In a layer beneath, quick presses are meant: buttons of several layers may be at the same place.
    if ((event.target as Element).closest('[role="dialog"]')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  },
  true,
);

const areDouble = (first: Press | undefined, second: Press) =>
  first !== undefined &&
  second.timeStamp - first.timeStamp < LONGEST_DOUBLE_PRESS_MS &&
  !(Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) >= REACH);

/** Stands for the press that opened the very first layer: it came before this file was loaded, at an unknown place. */
const unheardPress = (): Press => ({ timeStamp: performance.now(), clientX: Number.NaN, clientY: Number.NaN });

/**
 * Ignores the second press of a double press on a button that opens or closes a layer. It must neither close what the
 * first press has opened, nor press something in it, nor reach what lies beneath a closed layer. The same holds for the
 * end of a long press that has opened a menu.
 */
export const useSecondPress = (isOpen: boolean) => {
  const opener = useRef<Press>(undefined);
  // A layout effect: a plain one could come after a quick press in the new layer.
  useLayoutEffect(() => {
    if (!isOpen) return;
    lastPress ??= unheardPress();
    opener.current = lastPress;
    return () => {
      lastClosedAt = Date.now();
    };
  }, [isOpen]);
  const stopSecond = (event: MouseEvent) => {
    // Clicks by keys and screen readers have a `detail` of 0.
    const isOpenersEnd = event.detail > 0 && lastPress === opener.current;
    const isSecond = event.detail > 1 && lastPress && areDouble(opener.current, lastPress);
    if (!isOpenersEnd && !isSecond) return;
    event.preventDefault();
    event.stopPropagation();
  };
  return {
    // Otherwise a field would take the focus and open the keyboard.
    onMouseDownCapture: stopSecond,
    onClickCapture: stopSecond,
    onPointerDownOutside: (event: CustomEvent<{ originalEvent: PointerEvent }>) => {
      if (areDouble(opener.current, event.detail.originalEvent)) event.preventDefault();
    },
  };
};
