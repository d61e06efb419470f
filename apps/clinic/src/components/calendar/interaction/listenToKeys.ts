import { blocksIn, readMark } from './blockMark';
import type { GridListener } from './gridInput.types';

/** Which way an arrow leads, in parts of the screen. */
const arrows: Record<string, { right: number; down: number }> = {
  ArrowUp: { right: 0, down: -1 },
  ArrowDown: { right: 0, down: 1 },
  ArrowLeft: { right: -1, down: 0 },
  ArrowRight: { right: 1, down: 0 },
};

const nextFrom = (
  block: HTMLElement,
  blocks: readonly HTMLElement[],
  { right, down }: { right: number; down: number },
) => {
  const from = block.getBoundingClientRect();
  const distances = blocks.map((other) => {
    const to = other.getBoundingClientRect();
    const [across, along] = [to.left + to.width / 2 - from.left - from.width / 2, to.top - from.top];
    const ahead = across * right + along * down;
    const aside = Math.abs(across * down) + Math.abs(along * right);
    // What lies straight ahead comes before what is nearer, but in another day.
    return ahead > 1 ? ahead + 3 * aside : Number.POSITIVE_INFINITY;
  });
  const least = Math.min(...distances);
  return least === Number.POSITIVE_INFINITY ? undefined : blocks[distances.indexOf(least)];
};

/** Lets the keyboard reach the blocks of a grid: Tab leads to one of them, and the arrows from there to the others. */
export const listenToKeys = (node: HTMLElement, listener: GridListener) => {
  const end = new AbortController();
  let latest: HTMLElement | undefined;
  /** Whether a block has shown what the keyboard can do to it. */
  let isReached = false;
  const on = <Name extends keyof HTMLElementEventMap>(name: Name, heard: (event: HTMLElementEventMap[Name]) => void) =>
    node.addEventListener(name, heard, { signal: end.signal });

  // The grid is the stop for Tab, and hands the focus on. While a block has it, the way back leads out of the grid.
  node.tabIndex = 0;
  on('focusin', ({ target }) => {
    const mark = readMark(target);
    // A press brings the focus too, but shows no ring.
    const isByKey = (target as HTMLElement).matches(':focus-visible');
    if (mark) {
      latest = target as HTMLElement;
      isReached = isByKey;
      if (isByKey) listener.reach(mark);
    } else if (target === node && isByKey) {
      const blocks = blocksIn(node);
      // In another day it is drawn anew.
      (blocks.find(({ dataset }) => dataset.block === latest?.dataset.block) ?? blocks[0])?.focus();
    }
    node.tabIndex = document.activeElement === node ? 0 : -1;
  });
  on('focusout', ({ relatedTarget }) => {
    if (node.contains(relatedTarget as Node | null)) return;
    node.tabIndex = 0;
    if (isReached) listener.reach(null);
    isReached = false;
  });
  on('keydown', (event) => {
    const block = event.target as HTMLElement;
    const arrow = arrows[event.key];
    // A handle stays in sight while it is moved.
    if (arrow && !readMark(block)) requestAnimationFrame(() => block.scrollIntoView({ block: 'nearest' }));
    if (!arrow || event.defaultPrevented || !block.matches('[data-block]')) return;
    // Else the page scrolls.
    event.preventDefault();
    nextFrom(block, blocksIn(node), arrow)?.focus();
  });
  return () => end.abort();
};
