import { observable } from '@legendapp/state';
import { askBeforeUnload } from '#/components/forms/askBeforeUnload';

type Storing = {
  /** How many contacts become patients. */
  count: number;
  /** From 0 to 1. */
  done: number;
};

/** The import that is being stored on this device; null while none is. It outlives the screen that started it. */
export const importProgress$ = observable<Storing | null>(null);
// The import is one transaction: closing the page before its end would lose all of it.
askBeforeUnload(() => importProgress$.peek() !== null, { outlivesPage: true });
