/** How far a row is scrolled, always counted from its left edge. */
export type Scroll = { left: number; content: number; visible: number };

const NOTICEABLE = 4;
/** Clear of the fading edge. */
const MARGIN = 36;

/** On which sides something lies beyond the edge. */
export const hiddenSides = ({ left, content, visible }: Scroll) => ({
  left: left > NOTICEABLE,
  right: Math.max(0, content - visible) - left > NOTICEABLE,
});

/** The nearest place to scroll to that shows the whole of an item. */
export const scrollToShow = (item: { x: number; width: number }, { left, content, visible }: Scroll) => {
  const latest = item.x - MARGIN;
  const earliest = item.x + item.width + MARGIN - visible;
  const wanted = Math.min(latest, Math.max(earliest, left));
  return Math.min(Math.max(0, wanted), Math.max(0, content - visible));
};
