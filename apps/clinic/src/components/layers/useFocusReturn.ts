import { type FocusEvent, useRef } from 'react';
import type { FocusRef } from './Modal.types';

/**
 * Where the focus was sent back to since the last layer opened. A question that a menu item asks opens while the
 * menu is still leaving: when it is answered the item is gone, and the focus belongs to what had opened the menu.
 */
let lastReturn: HTMLElement | null = null;

/** A panel that a menu has opened, and that the menu, which keeps the focus until it has gone, left without it. */
let waitingPanel: HTMLElement | null = null;

type Refs = { [Name in `${'initial' | 'final'}FocusRef`]?: FocusRef };

/** Where the focus goes when a layer of the page opens, and back again when it closes. */
export const useFocusMoves = ({ initialFocusRef, finalFocusRef }: Refs) => {
  const before = useRef<Element>(null);
  const noteOpener = (opener: Element | null) => {
    before.current = opener;
    lastReturn = null;
  };
  return {
    before,
    noteOpener,
    take: (panel: HTMLElement) => {
      noteOpener(document.activeElement);
      // The panel itself, not its first button: screen readers say its title, and Enter presses nothing.
      const target = initialFocusRef?.current ?? panel;
      target.focus();
      waitingPanel = target === panel && document.activeElement !== panel ? panel : null;
    },
    giveBack: () => {
      const opener = before.current as HTMLElement | null;
      const hasOpener = opener?.isConnected && opener !== document.body;
      lastReturn = (finalFocusRef?.current as HTMLElement | null | undefined) ?? (hasOpener ? opener : lastReturn);
      before.current = null;
      const next = waitingPanel?.isConnected ? waitingPanel : lastReturn;
      waitingPanel = null;
      next?.focus();
    },
  };
};

/** The same as a layer's own events want it. */
export const useFocusReturn = (refs: Refs) => {
  const { before, noteOpener, take, giveBack } = useFocusMoves(refs);
  return {
    /** A field that takes the focus as it appears is quicker than the layer, which then reports no opening. */
    onFocusCapture: ({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) => {
      if (!before.current && relatedTarget && !currentTarget.contains(relatedTarget)) noteOpener(relatedTarget);
    },
    onOpenAutoFocus: (event: Event) => {
      event.preventDefault();
      take((event.currentTarget ?? event.target) as HTMLElement);
    },
    onCloseAutoFocus: (event: Event) => {
      event.preventDefault();
      giveBack();
    },
  };
};
