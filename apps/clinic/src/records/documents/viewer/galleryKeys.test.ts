/*
 * Checks which action a key gives in a right-to-left gallery, first with an idle picture and then
 * with a zoomed one.
 */
import { expect, it } from 'vitest';
import type { KeyPress } from '#/device/keyboard';
import { keyAction } from './galleryKeys';
import { IDLE_KEY_STATE } from './zoom/galleryControl';

/**
 * `code` is empty unless given, so that `key` alone decides.
 */
const press = (key: string, more: Partial<KeyPress> = {}) => ({ key, code: '', ...more }) as KeyPress;
const zoomed = { isZoomed: true, handlesHorizontal: true, handlesVertical: true };

// Left is the next page, as reading goes right to left. The Arabic zero isn't a known `key`, so it
// is found by its place, `Digit0`.
it.each([
  [press('ArrowLeft'), { type: 'page', by: 1 }],
  [press('ArrowRight'), { type: 'page', by: -1 }],
  [press('ArrowDown'), undefined],
  [press('End'), { type: 'end', at: 'last' }],
  [press('+'), { type: 'zoom', dir: 'in' }],
  [press('٠', { code: 'Digit0' }), { type: 'zoom', dir: 'reset' }],
  [press('+', { ctrlKey: true }), undefined],
])('%o does %o', (key, action) => {
  expect(keyAction(key, IDLE_KEY_STATE, true)).toEqual(action);
});

it('moves a zoomed picture by the arrows, and still turns to the ends', () => {
  expect(keyAction(press('ArrowLeft'), zoomed, true)).toEqual({ type: 'pan', x: -1, y: 0 });
  expect(keyAction(press('ArrowDown'), zoomed, true)).toEqual({ type: 'pan', x: 0, y: 1 });
  // Home is no panning key, so it gets past the check for the vertical arrows.
  expect(keyAction(press('Home'), zoomed, true)).toEqual({ type: 'end', at: 'first' });
});
