import { useRef } from 'react';
import { type OpenState, useOpenState } from './useOpenState';

/** The state of a layer made by `lazyPart`. Render it while `isWanted`, which is true from the first opening on. */
export const useLazyLayer = (state: OpenState = {}) => {
  const { isOpen, open, close } = useOpenState(state);
  const isWanted = useRef(false);
  isWanted.current ||= isOpen;
  return { isOpen, open, close, isWanted: isWanted.current };
};
