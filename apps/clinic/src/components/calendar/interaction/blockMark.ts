import type { BlockMark } from './gridInput.types';

/** The blocks' buttons, but not those of the pages beside the shown one. */
const MARKED = '[data-block]:not([aria-hidden=true] *)';
const CONTROL = 'a, button, input, select, textarea, [tabindex], [role="button"]';

export const blocksIn = (node: HTMLElement) => [...node.querySelectorAll<HTMLElement>(MARKED)];

export const readMark = (target: EventTarget | null): BlockMark | null => {
  const { block, column } = (target as HTMLElement | null)?.closest<HTMLElement>(MARKED)?.dataset ?? {};
  return block === undefined ? null : { id: block, column: Number(column) };
};

/** The button of the block that contains an element. */
export const buttonAround = (target: EventTarget | null, grid: HTMLElement): HTMLElement | null => {
  let around = target as HTMLElement | null;
  while (around && around !== grid) {
    const button = around.querySelector<HTMLElement>(`:scope > ${MARKED}`);
    if (button) return button;
    around = around.parentElement;
  }
  return null;
};

/** Whether an event is meant for another control in the grid or on a block, which handles it itself. */
export const isOnControl = (target: EventTarget | null, grid: HTMLElement) => {
  const control = (target as HTMLElement | null)?.closest(CONTROL);
  return control != null && control !== grid && grid.contains(control) && !control.matches(MARKED);
};
