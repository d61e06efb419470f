import type { ScrollView } from 'react-native';

/** Lets the wheel of a mouse, which turns only up and down, push a row sideways as far as it goes; returns the undoing. */
export const turnByWheel = (row: ScrollView | null) => {
  const element: HTMLElement | undefined = row?.getScrollableNode();
  if (!element) return;
  const turn = (event: WheelEvent) => {
    if (event.deltaX || event.ctrlKey) return;
    const before = element.scrollLeft;
    element.scrollLeft += getComputedStyle(element).direction === 'rtl' ? -event.deltaY : event.deltaY;
    if (element.scrollLeft !== before) event.preventDefault();
  };
  // Only so may a wheel be kept from scrolling the page.
  element.addEventListener('wheel', turn, { passive: false });
  return () => element.removeEventListener('wheel', turn);
};
