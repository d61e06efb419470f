import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useModalAsExpoRoute } from './useModalAsExpoRoute';

const dispatch = vi.hoisted(() => vi.fn());
vi.mock('expo-router', () => ({ useNavigation: () => ({ dispatch }) }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('lets the layer leave before its route does', () => {
  const { result } = renderHook(useModalAsExpoRoute);
  expect(result.current).toMatchObject({ isOpen: true, hasRouterIntegration: false });
  act(() => result.current.onClose());
  act(() => void vi.advanceTimersByTime(249));
  expect(result.current.isOpen).toBe(false);
  expect(dispatch).not.toHaveBeenCalled();
  act(() => void vi.advanceTimersByTime(1));
  expect(dispatch).toHaveBeenCalledOnce();
  // The router finds the route that this comes from in the named stack: one that has gone takes no other along.
  expect(dispatch.mock.calls[0]?.[0]({ key: 'invites' })).toEqual({
    type: 'POP',
    payload: { count: 1 },
    target: 'invites',
  });
  expect(result.current.isOpen).toBe(true);
});
