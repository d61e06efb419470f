import { useEffect, useRef, useState } from 'react';
import { useIsTouch } from '../viewport';

const CLOSES_AFTER_MS = 150;

/** Keeps a menu open while a mouse rests on its trigger or on the menu. The handlers go around both. */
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
        setIsOpen(true);
      },
      // Whoever types has pushed the mouse aside.
      onKeyDownCapture: () => {
        isTypedIn.current = true;
      },
      // The way from the trigger to its menu crosses a gap.
      onPointerLeave: () => {
        if (!isTypedIn.current) timer.current = setTimeout(() => setIsOpen(false), CLOSES_AFTER_MS);
      },
    },
  };
};
