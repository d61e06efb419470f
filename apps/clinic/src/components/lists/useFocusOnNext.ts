import { useLayoutEffect } from 'react';

/**
 * For a checkbox that leaves its list when it is ticked: the keyboard that was on it goes on to the next one, or to the
 * one before, instead of starting again at the top of the page.
 */
export const useFocusOnNext = (testID: string, listID: string) => {
  // Before it has left the page, where nobody could tell any more what stood beside it.
  useLayoutEffect(
    () => () => {
      const focused = globalThis.document?.activeElement;
      if (focused?.getAttribute('data-testid') !== testID) return;
      const boxes = [
        ...(focused.closest(`[data-testid="${listID}"]`)?.querySelectorAll<HTMLElement>('[role="checkbox"]') ?? []),
      ];
      const place = boxes.indexOf(focused as HTMLElement);
      const next = boxes[place + 1] ?? boxes[place - 1];
      setTimeout(() => document.activeElement === document.body && next?.focus());
    },
    [testID, listID],
  );
};
