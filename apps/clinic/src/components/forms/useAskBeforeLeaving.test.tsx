/*
 * Tests the hook against a fake router. Opening another page is imitated by calling the registered
 * listeners with an event, and whether `preventDefault` was called tells if the page was held
 * back. An action that is let through later shows up in `dispatched`.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { useAskBeforeLeaving } from './useAskBeforeLeaving';

/**
 * `vi.mock` is moved above the imports, so what its factories use has to be created in
 * `vi.hoisted`.
 */
const { navigation, dispatched, listeners, confirm } = vi.hoisted(() => {
  const listeners = new Set<(event: object) => void>();
  const addListener = (_: string, listener: (event: object) => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const dispatched = vi.fn();
  // As the router does it.
  const dispatch = (action: object) => dispatched({ source: 'profile', ...action });
  return {
    listeners,
    dispatched,
    confirm: vi.fn(),
    navigation: { addListener, dispatch, goBack: vi.fn(), setOptions: vi.fn() },
  };
});
vi.mock('expo-router', () => ({ useNavigation: () => navigation }));
vi.mock('#/library/confirmAsync', () => ({ confirmAsync: confirm }));

// Without a session the hook lets everyone leave, and no question would be asked.
beforeEach(() => session$.set(makeSession('rana')));
afterEach(() => {
  session$.set(null);
  vi.clearAllMocks();
});

const action = { type: 'REPLACE' };
/** Opens another page; returns whether this one goes at once. */
const leave = async () => {
  // The hook calls `preventDefault` before it first awaits anything, as a router needs the answer
  // at once.
  const preventDefault = vi.fn();
  await act(async () => {
    for (const listener of listeners) listener({ preventDefault, data: { action } });
  });
  return preventDefault.mock.calls.length === 0;
};
const show = (initialProps: { isDirty: boolean; isSubmitting: boolean }) =>
  renderHook(useAskBeforeLeaving, { initialProps });

it('asks before what was typed is lost, and leaves only then', async () => {
  const { rerender } = show({ isDirty: false, isSubmitting: false });
  expect(await leave()).toBe(true);
  rerender({ isDirty: true, isSubmitting: false });
  confirm.mockResolvedValueOnce(false);
  expect(await leave()).toBe(false);
  expect(dispatched).not.toHaveBeenCalled();
  confirm.mockResolvedValueOnce(true);
  // Held back even though the answer is yes: the action is sent again afterwards.
  expect(await leave()).toBe(false);
  // The comparison ignores undefined properties, so `source: undefined` matches. Without it, the
  // fake's 'profile' would remain and the test would fail.
  await waitFor(() => expect(dispatched).toHaveBeenCalledExactlyOnceWith(action));
});

it('keeps nobody here who was signed out', async () => {
  show({ isDirty: true, isSubmitting: false });
  session$.set(null);
  expect(await leave()).toBe(true);
});

it.each([
  ['leaves once it is saved', false, 1],
  ['stays if it was refused', true, 0],
])('%s, without a question', async (_, isDirty, times) => {
  const { rerender } = show({ isDirty: true, isSubmitting: true });
  expect(await leave()).toBe(false);
  // The end of saving decides: a clean form sends the held action once, a dirty one drops it.
  rerender({ isDirty, isSubmitting: false });
  expect(dispatched).toHaveBeenCalledTimes(times);
  expect(confirm).not.toHaveBeenCalled();
});
