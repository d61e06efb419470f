/** The width that a vertical scroll bar takes from its box: 0 on phones, which lay it over the content. */
export const getScrollBarWidth = (): number => 0;
