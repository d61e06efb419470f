import { useRef } from 'react';
import { useOpenState } from './useOpenState';

/** The state of a layer made by `lazyPart`. Render it while `isWanted`, which is true from the first opening on. */
export const useLazyLayer = () => {
  const { isOpen, open, close } = useOpenState({});
  const isWanted = useRef(false);
  isWanted.current ||= isOpen;
  return { isOpen, open, close, isWanted: isWanted.current };
};
