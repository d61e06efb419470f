/*
 * Checks with fake cells that a request for focus waits for the cell to be registered, and is used
 * up by it.
 */
import { renderHook } from '@testing-library/react';
import type { View } from 'react-native';
import { expect, it, vi } from 'vitest';
import { useCellFocus } from './useCellFocus';

it('focuses a document once its cell is there, but not again whenever it gets another one', () => {
  const list = { current: { scrollIndexIntoView: vi.fn() } as never };
  // With `focusId` null, `register` can't hand the focus over, so the calls counted stem from
  // `reach` alone.
  const { result } = renderHook(() => useCellFocus(list, [], null));
  const focus = vi.fn();
  const cell = () => ({ focus }) as unknown as View;
  result.current.reach('far');
  const forget = result.current.register('far', cell());
  expect(focus).toHaveBeenCalledOnce();
  forget();
  result.current.register('far', cell());
  expect(focus).toHaveBeenCalledOnce();
});
