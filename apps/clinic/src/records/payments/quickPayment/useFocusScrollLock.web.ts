import type { RefCallback } from 'react';

const lock: RefCallback<Element> = (box) => {
  if (!box) return;
  const putBack = () => {
    box.scrollTop = 0;
  };
  box.addEventListener('scroll', putBack);
  return () => box.removeEventListener('scroll', putBack);
};

/**
 * The `ref` of a box that cuts off what it has no room for. A browser scrolls it to show a field that gets the focus, and
 * nobody could scroll it back.
 */
export const useFocusScrollLock = () => lock;
