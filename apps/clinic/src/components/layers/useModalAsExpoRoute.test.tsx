/*
 * Runs the hook against a fake navigation, which only records what is dispatched, with fake timers
 * and a paint state set by hand. One test follows the closing of a layer above a list, the other
 * the filling of a stack whose only route is the layer.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useModalAsExpoRoute } from './useModalAsExpoRoute';

const navigation = vi.hoisted(() => ({ dispatch: vi.fn(), getState: vi.fn() }));
vi.mock('expo-router', () => ({ useNavigation: () => navigation }));
const paint = vi.hoisted(() => ({ isOver: true }));
vi.mock('../useIsPainted', () => ({ useIsPainted: () => paint.isOver }));

const list = { name: 'index', key: 'list' };
const sheet = { name: '[inviteId]', key: 'sheet' };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

it('closes the layer before it removes its route', () => {
  navigation.getState.mockReturnValue({ key: 'invites', routes: [list, sheet] });
  const { result } = renderHook(useModalAsExpoRoute);
  expect(result.current).toMatchObject({ isOpen: true, hasRouterIntegration: false });
  act(() => result.current.onClose());
  // The removal waits for the 250 ms of the closing animation: at 249 the layer is closed but its
  // route still there, and one more millisecond dispatches the action.
  act(() => void vi.advanceTimersByTime(249));
  expect(result.current.isOpen).toBe(false);
  expect(navigation.dispatch).not.toHaveBeenCalled();
  act(() => void vi.advanceTimersByTime(1));
  expect(navigation.dispatch).toHaveBeenCalledOnce();
  // The navigation adds its route as the action's `source`: if that route is gone already, no other one is removed.
  expect(navigation.dispatch.mock.calls[0]?.[0]({ key: 'invites' })).toEqual({
    type: 'POP',
    payload: { count: 1 },
    target: 'invites',
  });
  // The closing state is reset together with the removal, so the hook reports an open layer again.
  expect(result.current.isOpen).toBe(true);
});

it.each([
  ['once it is painted', true],
  ['if it is closed before: else it could not be removed', false],
])('puts the first screen of the stack beneath a layer that was opened by its address: %s', (_, isOver) => {
  paint.isOver = isOver;
  navigation.getState.mockReturnValue({ key: 'invites', index: 0, routes: [sheet] });
  const { result } = renderHook(useModalAsExpoRoute);
  // Unpainted, the effect dispatches nothing, so the RESET can come only from `onClose`. The clock
  // isn't advanced, so no POP follows it in the calls.
  if (!isOver) act(() => result.current.onClose());
  const payload = { key: 'invites', index: 1, routes: [{ name: 'index' }, sheet] };
  expect(navigation.dispatch.mock.calls).toEqual([[{ type: 'RESET', target: 'invites', payload }]]);
});
