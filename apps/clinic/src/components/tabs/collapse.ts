import type { Motion } from '../moving/motion';

/* How a page's header moves while its content scrolls. Phones call the worklets among these functions at each frame. */

/** A tab without a list after this time has none: the header is shown again. */
export const LISTLESS_AFTER_MS = 150;

/** How far the parts of the header move up when the content is scrolled by `offset`. */
export const collapseShifts = (offset: number, collapsibleHeight: number, isBelowTabBar: boolean) => {
  'worklet';
  const scrolled = Math.max(0, offset);
  const hidden = Math.min(scrolled, collapsibleHeight);
  return isBelowTabBar
    ? { block: 0, details: hidden, ownHeader: scrolled }
    : { block: hidden, details: 0, ownHeader: scrolled - hidden };
};

/** The look of the actions in the bar, which fade in while the details scroll away. */
export const collapsedActionsLook = (offset: number, collapsibleHeight: number): Motion => {
  'worklet';
  if (collapsibleHeight <= 0) return { opacity: 0 };
  const span = 0.35 * collapsibleHeight;
  const progress = Math.min(1, Math.max(0, (offset - span) / span));
  return { opacity: progress, x: (1 - progress) * 10 };
};

export const isCollapsed = (offset: number, collapsibleHeight: number) => {
  'worklet';
  return collapsibleHeight > 0 && offset > 0.5 * collapsibleHeight;
};

/** The scroll position to which released content moves, so that the header is either completely visible or gone. */
export const restingOffset = (offset: number, collapsibleHeight: number) => {
  if (offset <= 0 || offset >= collapsibleHeight) return offset;
  return isCollapsed(offset, collapsibleHeight) ? collapsibleHeight : 0;
};

/** The extra room that a list longer than its window needs to scroll the whole header away. */
export const roomToCollapse = (contentHeight: number, windowHeight: number, collapsibleHeight: number) =>
  contentHeight > windowHeight ? Math.max(0, windowHeight + collapsibleHeight - contentHeight) : 0;

/** The page after a swipe: the nearest one, or with enough `speed`, in pages per second, the next. */
export const pageAfterSwipe = (index: number, position: number, speed: number, count: number) => {
  'worklet';
  const reached = Math.round(position + speed * 0.2);
  return Math.min(Math.max(reached, index - 1, 0), index + 1, count - 1);
};

export type TabPlace = { x: number; width: number };
/** The line's width before it is scaled. */
const LINE_WIDTH = 100;

/** The place of the line under the tabs; between two of them during a swipe. */
export const lineUnder = (position: number, tabs: readonly (TabPlace | undefined)[]): Motion => {
  'worklet';
  const from = tabs[Math.floor(position)];
  const to = tabs[Math.ceil(position)] ?? from;
  if (!from?.width || !to?.width) return { opacity: 0 };
  const part = position - Math.floor(position);
  const x = from.x + (to.x - from.x) * part;
  const width = from.width + (to.width - from.width) * part;
  return { x: x + width / 2 - LINE_WIDTH / 2, scaleX: width / LINE_WIDTH };
};
