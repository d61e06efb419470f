/*
 * Clicks the real refresh button while `refetchQueries` is replaced by promises that the test
 * rejects itself. This keeps the first refresh pending during the second click, and then shows
 * that failures end the busy state too.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { isOfflineModeForced$ } from '../library/session/offline';
import { queryClient } from '../library/signedIn/queryClient';
import { useManualRefresh } from './useManualRefresh';

afterEach(() => {
  cleanup();
  // The observable is shared by the whole module, so a forced offline mode would leak into later
  // tests.
  isOfflineModeForced$.set(false);
  vi.restoreAllMocks();
});

const Page = () => useManualRefresh({ keys: [['support'], ['platform', 'users']] }).headerButton;

it('refetches all queries with its keys, not twice at a time, and not without a network', async () => {
  const failures: ((reason: Error) => void)[] = [];
  const refetch = vi
    .spyOn(queryClient, 'refetchQueries')
    .mockImplementation(() => new Promise((_, reject) => failures.push(reject)));
  render(<Page />);
  const button = screen.getByRole('button', { name: 'تحديث' });
  fireEvent.click(button);
  fireEvent.click(button);
  // Two calls stand for one refresh, one per key; a second refresh would make four.
  expect(refetch.mock.calls).toEqual([[{ queryKey: ['support'] }], [{ queryKey: ['platform', 'users'] }]]);

  await act(async () => {
    for (const fail of failures) fail(new Error('away'));
  });
  expect(button.getAttribute('aria-busy')).toBe('false');
  act(() => isOfflineModeForced$.set(true));
  fireEvent.click(button);
  // Still the two calls from before, so the offline click added none.
  expect(refetch).toHaveBeenCalledTimes(2);
});
