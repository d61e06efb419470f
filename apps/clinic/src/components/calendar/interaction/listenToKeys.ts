import { blocksIn, buttonAround, isOnControl, readMark } from './blockMark';
import type { GridListener } from './gridInput.types';
import { ARROWS, nextBlock } from './nextBlock';

const placeOf = (block: HTMLElement) => {
  const { left, top, width, height } = block.getBoundingClientRect();
  return { block, column: readMark(block)?.column, left, top, width, height };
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
    // Left with the focus, all of the grid would have a ring at the next key.
    if (target === node && !isByKey) return node.blur();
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
  // The focus comes back to where something was opened.
  on('mousedown', (event) => {
    const button = isOnControl(event.target, node) ? null : buttonAround(event.target, node);
    if (!button) return;
    event.preventDefault();
    button.focus({ preventScroll: true });
  });
  on('focusout', ({ relatedTarget }) => {
    if (node.contains(relatedTarget as Node | null)) return;
    node.tabIndex = 0;
    // The handles go with it. If one of them went before the focus has arrived, a dialog around the grid would catch it.
    if (isReached) requestAnimationFrame(() => node.contains(document.activeElement) || listener.reach(null));
    isReached = false;
  });
  on('keydown', (event) => {
    const block = event.target as HTMLElement;
    const arrow = ARROWS[event.key];
    // A handle stays in sight while it is moved.
    if (arrow && !readMark(block)) requestAnimationFrame(() => block.scrollIntoView({ block: 'nearest' }));
    if (event.key === 'Delete' || event.key === 'Backspace') listener.remove(readMark(block));
    if (!arrow || event.defaultPrevented || !block.matches('[data-block]')) return;
    // Else the page scrolls.
    event.preventDefault();
    nextBlock(placeOf(block), blocksIn(node).map(placeOf), arrow)?.block.focus();
  });
  // What a key has removed leaves the focus to another block, unless it has gone elsewhere.
  const goOn = ({ target }: Event) => {
    const isLost = !(target as HTMLElement).isConnected && document.activeElement?.contains(node);
    if (isLost) node.focus();
  };
  for (const name of ['keydown', 'keyup'] as const) on(name, (event) => requestAnimationFrame(() => goOn(event)));
  return () => end.abort();
};
