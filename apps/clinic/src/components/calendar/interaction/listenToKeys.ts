import { blocksIn, readMark } from './blockMark';
import type { GridListener } from './gridInput.types';

/** How far away a block is in the direction of an arrow; infinitely, if it lies elsewhere. */
const distanceTo = (one: DOMRect, other: DOMRect, key: string) => {
  const across = (other.left + other.right - one.left - one.right) / 2;
  const down = other.top - one.top;
  const isSideways = key === 'ArrowLeft' || key === 'ArrowRight';
  const [along, aside] = isSideways ? [across, down] : [down, across];
  const ahead = key === 'ArrowLeft' || key === 'ArrowUp' ? -along : along;
  // What lies straight ahead comes before what is nearer, but in another day.
  return ahead > 1 ? ahead + Math.abs(aside) * 3 : Number.POSITIVE_INFINITY;
};

const nextFrom = (block: HTMLElement, blocks: readonly HTMLElement[], key: string) => {
  const from = block.getBoundingClientRect();
  const distances = blocks.map((other) => distanceTo(from, other.getBoundingClientRect(), key));
  const least = Math.min(...distances);
  return least === Number.POSITIVE_INFINITY ? undefined : blocks[distances.indexOf(least)];
};

/**
 * Lets the keyboard reach the blocks of a grid: Tab leads to one of them, the arrows from there to the others, and
 * Enter or the space bar presses it.
 */
export const listenToKeys = (node: HTMLElement, listener: GridListener) => {
  const end = new AbortController();
  const { signal } = end;
  let latest: HTMLElement | undefined;

  // The grid is the stop for Tab, and hands the focus on; while a block has it, the way back leads out of the grid.
  node.tabIndex = 0;
  node.addEventListener(
    'focusin',
    ({ target }) => {
      const blocks = blocksIn(node);
      if (readMark(target)) latest = target as HTMLElement;
      // A mouse brings no ring with it, and must not scroll the grid away from itself.
      else if (target === node && node.matches(':focus-visible'))
        (latest && blocks.includes(latest) ? latest : blocks[0])?.focus();
      node.tabIndex = node.contains(document.activeElement) && document.activeElement !== node ? -1 : 0;
    },
    { signal },
  );
  node.addEventListener(
    'focusout',
    ({ relatedTarget }) => {
      if (!node.contains(relatedTarget as Node | null)) node.tabIndex = 0;
    },
    { signal },
  );

  node.addEventListener(
    'keydown',
    (event) => {
      const block = event.target as HTMLElement;
      const mark = block.matches('[data-block]') ? readMark(block) : null;
      if (!mark || event.defaultPrevented) return;
      const isPress = event.key === 'Enter' || event.key === ' ';
      const next = nextFrom(block, blocksIn(node), event.key);
      if (!isPress && !next) return;
      // Else the page scrolls.
      event.preventDefault();
      if (!isPress) next?.focus();
      else if (!event.repeat) listener.press(mark);
    },
    { signal },
  );
  return () => end.abort();
};
