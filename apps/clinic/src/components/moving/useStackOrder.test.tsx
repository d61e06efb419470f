/*
 * Checks which order `useStackOrder` shows between a drop and the arrival of the stored order.
 * Each row is one letter, so an order reads as a string.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useStackOrder } from './useStackOrder';

const show = (onMove: (id: string, ids: readonly string[]) => unknown) => {
  // Spreading gives a new array in each render, so the hook can't go by the identity of `ids`.
  const { result, rerender } = renderHook(({ ids }) => useStackOrder([...ids], onMove), {
    initialProps: { ids: 'abcd' },
  });
  return {
    shown: () => result.current.ids.join(''),
    // The async `act` lets the promise work that follows `onMove` run before the order is read.
    move: (id: string, to: number) => act(async () => result.current.move(id, to)),
    store: (ids: string) => rerender({ ids }),
  };
};

it('shows a row where it was dropped, until the stored order is a different one', async () => {
  const onMove = vi.fn();
  const stack = show(onMove);
  await stack.move('a', 2);
  await stack.move('d', 0);
  // The row is already there, so this must not call `onMove` a third time.
  await stack.move('d', 0);
  expect(onMove.mock.calls.map(([id, ids]) => [id, ids.join('')])).toEqual([
    ['a', 'bcad'],
    ['d', 'dbca'],
  ]);
  expect(stack.shown()).toBe('dbca');
  // The first move is stored while the second is on its way.
  stack.store('bcad');
  expect(stack.shown()).toBe('dbca');
  stack.store('dbca');
  expect(stack.shown()).toBe('dbca');
  stack.store('abcd');
  expect(stack.shown()).toBe('abcd');
});

it('moves a row back if the new order could not be stored', async () => {
  const stack = show(async () => false);
  await stack.move('a', 2);
  expect(stack.shown()).toBe('abcd');
});
