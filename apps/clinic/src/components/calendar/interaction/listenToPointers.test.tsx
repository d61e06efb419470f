/*
 * Sends synthetic touch events to a bare element and compares the listener calls, in order, with
 * the expected ones. All events of a test run synchronously, so the long-press timer can't fire
 * between them.
 */
import { expect, it } from 'vitest';
import type { GridListener } from './gridInput.types';
import { listenToPointers } from './listenToPointers';

const setUp = (isHandle = false) => {
  const node = document.body.appendChild(document.createElement('div'));
  node.setPointerCapture = () => {};
  const told: string[] = [];
  const tell = (name: string) => () => void told.push(name);
  const listener = {
    isHandle: () => isHandle,
    // `push` returns the new length, which is at least 1, so this yields a cursor and the drag
    // begins.
    pick: () => told.push('pick') && 'move',
    drag: () => {},
    drop: tell('drop'),
    tap: tell('tap'),
    swipe: tell('swipe'),
    release: tell('release'),
    pinch: tell('pinch'),
    pinchEnd: tell('pinchEnd'),
  } as unknown as GridListener;
  listenToPointers(node, listener, () => 0);
  const finger = (type: string, clientX: number, clientY: number, pointerId = 1) => {
    const pointer = { pointerId, pointerType: 'touch', isPrimary: true };
    node.dispatchEvent(Object.assign(new MouseEvent(type, { clientX, clientY }), pointer));
  };
  return { told, finger, node };
};

it('takes a thumb that rolls on a handle for a press', () => {
  const { told, finger, node } = setUp(true);
  finger('pointerdown', 50, 50);
  // 5 across and 7 down make about 8.6 points, short of the 10 that start a touch drag; the 11
  // points below suffice.
  finger('pointermove', 55, 57);
  finger('pointerup', 55, 57);
  node.click();
  expect(told).toEqual(['tap']);
  finger('pointerdown', 50, 50);
  finger('pointermove', 50, 61);
  finger('pointerup', 50, 61);
  expect(told).toEqual(['tap', 'pick', 'drop']);
});

it('swipes with one finger after another one left the screen unheard', () => {
  const { told, finger } = setUp();
  finger('pointerdown', 50, 50);
  // This finger is primary too, so its press clears the first one: 30 points sideways then swipe
  // instead of pinching.
  finger('pointerdown', 50, 50, 2);
  finger('pointermove', 80, 50, 2);
  finger('pointerup', 80, 50, 2);
  expect(told).toEqual(['swipe', 'release']);
});
