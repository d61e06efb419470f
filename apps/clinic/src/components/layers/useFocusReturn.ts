import { type FocusEvent, useEffect, useEffectEvent, useRef } from 'react';
import { holdUntilFocus } from './heldKeys';
import type { FocusRef } from './Modal.types';
import { type FocusRefs, useFocusMoves } from './useFocusMoves';

const isLoading = (panel: HTMLElement) => panel.isConnected && panel.querySelector('[aria-busy="true"]') !== null;

/** Gives the focus to the first field once it is there, with all that was typed meanwhile. */
const awaitField = (panel: HTMLElement, field: FocusRef) => {
  const release = holdUntilFocus((focused) => focused !== panel);
  const observer = new MutationObserver(() => {
    if (isLoading(panel)) return;
    observer.disconnect();
    if (document.activeElement === panel) field.current?.focus();
    release();
  });
  observer.observe(document.body, { childList: true, subtree: true });
};

/** `useFocusMoves` as the event handlers of a Radix layer. */
export const useFocusReturn = ({ isOpen, ...refs }: FocusRefs & { isOpen: boolean }) => {
  const { before, noteOpener, take, giveBack } = useFocusMoves(refs);
  const panel = useRef<HTMLElement>(null);
  // Radix reports the closing only after its animation. By then, somebody may have typed on.
  const leave = useEffectEvent(() => {
    const opener = refs.finalFocusRef?.current ?? before.current;
    const focused = document.activeElement;
    const isLeft = focused === document.body || panel.current?.contains(focused);
    if (panel.current && isLeft) (opener as HTMLElement | null)?.focus();
  });
  useEffect(() => {
    if (!isOpen) leave();
  }, [isOpen]);
  return {
    /** A field that takes the focus as it appears is quicker than the layer, which then reports no opening. */
    onFocusCapture: ({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) => {
      panel.current = currentTarget;
      if (!before.current && relatedTarget && !currentTarget.contains(relatedTarget)) noteOpener(relatedTarget);
    },
    onOpenAutoFocus: (event: Event) => {
      event.preventDefault();
      const opened = (event.currentTarget ?? event.target) as HTMLElement;
      take(opened);
      if (refs.initialFocusRef && document.activeElement === opened && isLoading(opened))
        awaitField(opened, refs.initialFocusRef);
    },
    onCloseAutoFocus: (event: Event) => {
      event.preventDefault();
      giveBack();
    },
  };
};
