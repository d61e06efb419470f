/** What a vertical scroll bar takes of its box: nothing on phones, which lay it over the content. */
export const getScrollBarWidth = (): number => 0;
