import type { Motion } from '../moving/motion';

/** What a page's header does while its content scrolls: worklets, since on phones each frame asks them. */

/** A tab that has no list by then has none: its header comes back. */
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

/** The actions in the bar above come into sight while those of the details go. */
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

/** Where the content comes to rest when it is let go: the header is either shown whole or gone. */
export const restingOffset = (offset: number, collapsibleHeight: number) => {
  if (offset <= 0 || offset >= collapsibleHeight) return offset;
  return isCollapsed(offset, collapsibleHeight) ? collapsibleHeight : 0;
};

/** What has to be added to a list that is longer than its window, so that it can push the whole header away. */
export const roomToCollapse = (contentHeight: number, windowHeight: number, collapsibleHeight: number) =>
  contentHeight > windowHeight ? Math.max(0, windowHeight + collapsibleHeight - contentHeight) : 0;

/** The page that a finger leaves in sight: the nearer one, unless it was thrown. `speed` counts pages in a second. */
export const pageAfterSwipe = (index: number, position: number, speed: number, count: number) => {
  'worklet';
  const reached = Math.round(position + speed * 0.2);
  return Math.min(Math.max(reached, index - 1, 0), index + 1, count - 1);
};

export type TabPlace = { x: number; width: number };
/** The line is drawn this wide, and stretched. */
export const LINE_WIDTH = 100;

/** Where the line under the tabs lies; between two tabs while one is being swiped in. */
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
