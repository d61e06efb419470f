import { useRef } from 'react';
import type { FocusRef } from './Modal.types';

/**
 * Where the focus was sent back to since the last layer opened. A question that a menu item asks opens while the
 * menu is still leaving: when it is answered the item is gone, and the focus belongs to what had opened the menu.
 */
let lastReturn: HTMLElement | null = null;

/** Where the focus goes when a layer of the page opens, and back again when it closes. */
export const useFocusReturn = ({
  initialFocusRef,
  finalFocusRef,
}: { [Name in `${'initial' | 'final'}FocusRef`]?: FocusRef }) => {
  const before = useRef<Element>(null);
  return {
    onOpenAutoFocus: (event: Event) => {
      before.current = document.activeElement;
      lastReturn = null;
      // The panel itself, not its first button: screen readers say its title, and Enter presses nothing.
      event.preventDefault();
      const panel = event.currentTarget ?? event.target;
      (initialFocusRef?.current ?? (panel as HTMLElement)).focus();
    },
    onCloseAutoFocus: (event: Event) => {
      event.preventDefault();
      const opener = before.current as HTMLElement | null;
      const hasOpener = opener?.isConnected && opener !== document.body;
      lastReturn = (finalFocusRef?.current as HTMLElement | null | undefined) ?? (hasOpener ? opener : lastReturn);
      lastReturn?.focus();
    },
  };
};
