import { useRef } from 'react';
import type { FocusRef } from './Modal.types';

type Opener = { current: Element | null };
/** The element that opened each open layer, in the order of the layers. */
let openers: readonly Opener[] = [];

const isThere = (opener: Element | null) => Boolean(opener?.isConnected) && opener !== document.body;

/** A panel that was opened from a menu, and gets the focus only once the menu, which holds it, has closed. */
let waitingPanel: HTMLElement | null = null;

/** For an element that is removed while a layer that it opened is open: names another to which the focus returns. */
export const replaceOpener = (gone: Element, findOther: (opener: Element) => Element | null) => {
  for (const opener of openers)
    if (opener.current && gone.contains(opener.current)) opener.current = findOther(opener.current);
};

export type FocusRefs = { [Name in `${'initial' | 'final'}FocusRef`]?: FocusRef };

/** Moves the focus into a layer of the page when it opens, and back when it closes. */
export const useFocusMoves = ({ initialFocusRef, finalFocusRef }: FocusRefs) => {
  const before = useRef<Element>(null);
  const noteOpener = (opener: Element | null) => {
    before.current = opener;
    openers = [...openers.filter((other) => other !== before), before];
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
      const opener = finalFocusRef?.current ?? (isThere(before.current) ? before.current : null);
      // A question that a menu item asks opens while the menu is still leaving: when it is answered the item is gone,
      // and the focus belongs to what had opened the menu.
      const later = openers.slice(openers.indexOf(before) + 1);
      for (const other of later) if (!isThere(other.current)) other.current = opener as Element | null;
      openers = openers.filter((other) => other !== before);
      before.current = null;
      const next = waitingPanel?.isConnected ? waitingPanel : opener;
      waitingPanel = null;
      // Another element that has the focus by now keeps it: a field would show an error if it lost it for a moment.
      if (document.activeElement === document.body) (next as HTMLElement | null)?.focus();
    },
  };
};
