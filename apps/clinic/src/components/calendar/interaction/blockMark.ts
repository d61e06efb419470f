import type { BlockMark } from './gridInput.types';

/** What lies beside the shown page can't be reached. */
const MARKED = '[data-block]:not([inert] *)';
const CONTROL = 'a, button, input, select, textarea, [tabindex], [role="button"]';

export const blocksIn = (node: HTMLElement) => [...node.querySelectorAll<HTMLElement>(MARKED)];

export const readMark = (target: EventTarget | null): BlockMark | null => {
  const { block, column } = (target as HTMLElement | null)?.closest<HTMLElement>(MARKED)?.dataset ?? {};
  return block === undefined ? null : { id: block, column: Number(column) };
};

/** Whether a press is meant for something that stands in the grid or on a block, and answers by itself. */
export const isOnControl = (target: EventTarget | null, grid: HTMLElement) => {
  const control = (target as HTMLElement | null)?.closest(CONTROL);
  return control != null && control !== grid && grid.contains(control) && !control.matches(MARKED);
};
