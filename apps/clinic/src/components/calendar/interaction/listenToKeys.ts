import { blocksIn, buttonAround, isOnControl, readMark } from './blockMark';
import type { GridListener } from './gridInput.types';
import { ARROWS, nextBlock } from './nextBlock';

const placeOf = (block: HTMLElement) => {
  const { left, top, width, height } = block.getBoundingClientRect();
  return { block, column: readMark(block)?.column, left, top, width, height };
};

/** Keyboard navigation among a grid's blocks: Tab focuses one of them, and arrow keys lead to the others. */
export const listenToKeys = (node: HTMLElement, listener: GridListener) => {
  const end = new AbortController();
  let latest: HTMLElement | undefined;
  /** Whether a block shows its handles because the keyboard focused it. */
  let isReached = false;
  const on = <Name extends keyof HTMLElementEventMap>(name: Name, heard: (event: HTMLElementEventMap[Name]) => void) =>
    node.addEventListener(name, heard, { signal: end.signal });

  // A roving tabindex: the grid is the stop for Tab, and passes the focus on to a block. While a block has the focus
  // the grid is no stop, so that Shift+Tab leads out of it.
  node.tabIndex = 0;
  on('focusin', ({ target }) => {
    // A dialog gives the focus back to the block that opened it, though another page may be shown by now.
    const hidden = (target as HTMLElement).closest('[aria-hidden=true]');
    if (hidden && node.contains(hidden)) return node.focus();
    const mark = readMark(target);
    // A press focuses a block too, but not visibly.
    const isByKey = (target as HTMLElement).matches(':focus-visible');
    // If the grid kept the focus after a press, the next key would draw a focus ring around all of it.
    if (target === node && !isByKey) return node.blur();
    if (mark) {
      latest = target as HTMLElement;
      isReached = isByKey;
      if (isByKey) listener.reach(mark);
    } else if (target === node && isByKey) {
      const blocks = blocksIn(node);
      // A block that was moved to another day is a new element.
      (blocks.find(({ dataset }) => dataset.block === latest?.dataset.block) ?? blocks[0])?.focus();
    }
    node.tabIndex = document.activeElement === node ? 0 : -1;
  });
  // Focus the pressed block, so that the focus returns to it when a dialog that the press opened is closed.
  on('mousedown', (event) => {
    const button = isOnControl(event.target, node) ? null : buttonAround(event.target, node);
    if (!button) return;
    event.preventDefault();
    button.focus({ preventScroll: true });
  });
  on('focusout', ({ relatedTarget }) => {
    if (node.contains(relatedTarget as Node | null)) return;
    node.tabIndex = 0;
    // Wait until the focus has arrived elsewhere before the handles are removed: a dialog's focus trap around the grid
    // would catch a focus that is lost.
    if (isReached) requestAnimationFrame(() => node.contains(document.activeElement) || listener.reach(null));
    isReached = false;
  });
  on('keydown', (event) => {
    const block = event.target as HTMLElement;
    const arrow = ARROWS[event.key];
    // Keep a handle in view while arrow keys move it.
    if (arrow && !readMark(block)) requestAnimationFrame(() => block.scrollIntoView({ block: 'nearest' }));
    if (event.key === 'Delete' || event.key === 'Backspace') listener.remove(readMark(block));
    if (!arrow || event.defaultPrevented || !block.matches('[data-block]')) return;
    // Otherwise the page would scroll.
    event.preventDefault();
    nextBlock(placeOf(block), blocksIn(node).map(placeOf), arrow)?.block.focus();
  });
  // When a key has deleted the focused block, another one gets the focus, unless it has gone elsewhere.
  const goOn = ({ target }: Event) => {
    const isLost = !(target as HTMLElement).isConnected && document.activeElement?.contains(node);
    if (isLost) node.focus();
  };
  for (const name of ['keydown', 'keyup'] as const) on(name, (event) => requestAnimationFrame(() => goOn(event)));
  return () => end.abort();
};
