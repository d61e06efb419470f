import { useCallback, useRef } from 'react';
import { holdUntilOpen } from './heldKeys';
import { type OpenState, useOpenState } from './useOpenState';

/** The state of a layer made by `lazyPart`. Render it while `isWanted`, which is true from the first opening on. */
export const useLazyLayer = (state: OpenState = {}) => {
  const { isOpen, open: openNow, close } = useOpenState(state);
  const open = useCallback(() => {
    holdUntilOpen();
    openNow();
  }, [openNow]);
  const isWanted = useRef(false);
  isWanted.current ||= isOpen;
  return { isOpen, open, close, isWanted: isWanted.current };
};
