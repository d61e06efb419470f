import { useRef } from 'react';

/**
 * The record that a layer was opened with, as it is now. One that is deleted meanwhile, or that the page lets go as the
 * layer leaves, stays in sight: it must not become a new one.
 */
export const useGivenRecord = <Given extends object>(given: Given | null | undefined, isOpen: boolean) => {
  const kept = useRef({ given, isOpen });
  const isOpening = isOpen && !kept.current.isOpen;
  kept.current = { given: given || isOpening ? given : kept.current.given, isOpen };
  return kept.current.given ?? undefined;
};
