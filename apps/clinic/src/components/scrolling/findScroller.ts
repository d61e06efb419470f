/** The nearest ancestor that scrolls vertically; the page itself if there is none. */
export const findScroller = (element: HTMLElement): HTMLElement => {
  const parent = element.parentElement;
  if (!parent) return document.documentElement;
  const isScrolled =
    /auto|scroll/.test(getComputedStyle(parent).overflowY) && parent.scrollHeight > parent.clientHeight;
  return isScrolled ? parent : findScroller(parent);
};
