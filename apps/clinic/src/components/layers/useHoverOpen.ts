import { useEffect, useRef, useState } from 'react';
import { keyboard } from '#/device/keyboard';
import { useIsTouch } from '../viewport';

const CLOSES_AFTER_MS = 150;

const isTyping = () => {
  const field = globalThis.document?.activeElement as HTMLInputElement | null | undefined;
  // The search of another filter may have taken the focus by itself, as its panel opened: it counts once it holds a text.
  const isUntouched = field?.value === '' && field.closest('[role="dialog"]') !== null;
  return keyboard.isTyping() && !isUntouched;
};

/** Keeps a menu open while the mouse is over its trigger or the menu. `hoverProps` belong to an element around both. */
export const useHoverOpen = ({ isEnabled, isDisabled = false }: { isEnabled: boolean; isDisabled?: boolean }) => {
  const [isOpen, setIsOpen] = useState(false);
  const isTouch = useIsTouch();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isTypedIn = useRef(false);
  useEffect(() => () => clearTimeout(timer.current), []);
  if (!isEnabled || isDisabled || isTouch) return undefined;
  return {
    openState: { isOpen, onOpen: () => setIsOpen(true), onClose: () => setIsOpen(false) },
    hoverProps: {
      onPointerEnter: () => {
        clearTimeout(timer.current);
        isTypedIn.current = false;
        // The menu would take the focus, and with it the rest of what is typed.
        if (!isTyping()) setIsOpen(true);
      },
      // While somebody types, a mouse that leaves doesn't close the menu.
      onKeyDownCapture: () => {
        isTypedIn.current = true;
      },
      // Delayed, since there is a gap between the trigger and its menu.
      onPointerLeave: () => {
        if (!isTypedIn.current) timer.current = setTimeout(() => setIsOpen(false), CLOSES_AFTER_MS);
      },
    },
  };
};
