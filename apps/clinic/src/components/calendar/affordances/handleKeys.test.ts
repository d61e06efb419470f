/*
 * Presses one key on a handle per case and checks both the step that `onKeyDown` reports and
 * whether the key keeps its default effect; the direction decides which sideways arrow leads to
 * the next day.
 */
import { expect, it } from 'vitest';
import { handleKeys } from './handleKeys';
import type { BlockHandle } from './handlePlaces';

it.each<[string, BlockHandle, 'ltr' | 'rtl', string, object | null]>([
  ['an edge to the row below', 'end', 'rtl', 'ArrowDown', { column: 0, row: 1 }],
  ['no edge into another day', 'end', 'rtl', 'ArrowLeft', null],
  ['a block to the day after, which lies to the left', 'move', 'rtl', 'ArrowLeft', { column: 1, row: 0 }],
  ['a block to the day after, which lies to the right', 'move', 'ltr', 'ArrowRight', { column: 1, row: 0 }],
  ['nothing by another key', 'move', 'rtl', 'Tab', null],
])('moves %s', (_, handle, direction, key, step) => {
  const heard: unknown[] = [];
  let scrolls = true;
  const preventDefault = () => {
    scrolls = false;
  };
  handleKeys(handle, direction, (...step) => heard.push(step)).onKeyDown({ key, preventDefault });
  expect(heard).toEqual(step ? [[handle, step]] : []);
  // A key without a step keeps its default, so Tab can still move the focus.
  expect(scrolls).toBe(step === null);
});
