/** The scroll state of a row, counted from its left edge in both directions of reading. */
export type Scroll = { left: number; content: number; visible: number };

const NOTICEABLE = 4;
/** Keeps an item clear of the fading edge. */
const MARGIN = 36;

/** The sides on which content is out of sight. */
export const hiddenSides = ({ left, content, visible }: Scroll) => ({
  left: left > NOTICEABLE,
  right: Math.max(0, content - visible) - left > NOTICEABLE,
});

/** The nearest scroll position that shows an item completely. */
export const scrollToShow = (item: { x: number; width: number }, { left, content, visible }: Scroll) => {
  const latest = item.x - MARGIN;
  const earliest = item.x + item.width + MARGIN - visible;
  const wanted = Math.min(latest, Math.max(earliest, left));
  return Math.min(Math.max(0, wanted), Math.max(0, content - visible));
};
