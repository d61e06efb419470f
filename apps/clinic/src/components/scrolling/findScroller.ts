/** What is scrolled in a browser when an element is not in sight. */
export const findScroller = (element: HTMLElement): HTMLElement => {
  const parent = element.parentElement;
  if (!parent) return document.documentElement;
  const isScrolled =
    /auto|scroll/.test(getComputedStyle(parent).overflowY) && parent.scrollHeight > parent.clientHeight;
  return isScrolled ? parent : findScroller(parent);
};
