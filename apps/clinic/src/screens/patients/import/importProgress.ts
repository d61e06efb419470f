import { observable } from '@legendapp/state';

/** An import that is under way: first stored on this device, then sent until the server has all of it. */
export type ImportProgressState = {
  /** How many contacts become patients. */
  count: number;
  stage: 'storing' | 'sending';
  /** How far the stage is, from 0 to 1. */
  done: number;
};

/** Null while nothing runs. It outlives the screen that started the import. */
export const importProgress$ = observable<ImportProgressState | null>(null);
