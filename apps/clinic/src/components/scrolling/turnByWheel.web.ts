import type { ScrollView } from 'react-native';

/** Lets a mouse wheel scroll a row sideways, and at its end the page again; returns a function that stops that. */
export const turnByWheel = (row: ScrollView | null) => {
  const element: HTMLElement | undefined = row?.getScrollableNode();
  if (!element) return;
  const turn = (event: WheelEvent) => {
    if (event.deltaX || event.ctrlKey) return;
    const before = element.scrollLeft;
    element.scrollLeft += getComputedStyle(element).direction === 'rtl' ? -event.deltaY : event.deltaY;
    if (element.scrollLeft !== before) event.preventDefault();
  };
  // Only a listener that isn't passive can keep the wheel from scrolling the page.
  element.addEventListener('wheel', turn, { passive: false });
  return () => element.removeEventListener('wheel', turn);
};
