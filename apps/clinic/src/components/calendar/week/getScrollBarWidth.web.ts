/*
 * Measures the browser's scroll bar with an invisible box that is added to the page and removed at
 * once.
 */
import type { getScrollBarWidth as OnPhones } from './getScrollBarWidth';

export const getScrollBarWidth: typeof OnPhones = () => {
  const probe = document.createElement('div');
  probe.style.cssText = 'position: absolute; width: 50px; height: 50px; overflow-y: scroll; visibility: hidden';
  document.body.append(probe);
  // The box has no border of its own, so the difference is the bar: 50 - 35 = 15, or 0 where bars
  // lie over the content.
  const width = probe.offsetWidth - probe.clientWidth;
  probe.remove();
  return width;
};
