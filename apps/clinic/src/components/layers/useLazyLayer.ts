import { useRef } from 'react';
import { useOpenState } from './useOpenState';

/** For a layer made by `lazyPart`: draw it once it is wanted, and from then on. */
export const useLazyLayer = () => {
  const { isOpen, open, close } = useOpenState({});
  const isWanted = useRef(false);
  isWanted.current ||= isOpen;
  return { isOpen, open, close, isWanted: isWanted.current };
};
