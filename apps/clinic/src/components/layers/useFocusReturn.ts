import { useRef } from 'react';
import type { FocusRef } from './Modal.types';

/** Where the focus goes when a layer of the page opens, and back again when it closes. */
export const useFocusReturn = ({
  initialFocusRef,
  finalFocusRef,
}: { [Name in `${'initial' | 'final'}FocusRef`]?: FocusRef }) => {
  const before = useRef<Element>(null);
  return {
    onOpenAutoFocus: (event: Event) => {
      before.current = document.activeElement;
      // The panel itself, not its first button: screen readers say its title, and Enter presses nothing.
      event.preventDefault();
      const panel = event.currentTarget ?? event.target;
      (initialFocusRef?.current ?? (panel as HTMLElement)).focus();
    },
    onCloseAutoFocus: (event: Event) => {
      event.preventDefault();
      (finalFocusRef?.current ?? (before.current as HTMLElement | null))?.focus();
    },
  };
};
