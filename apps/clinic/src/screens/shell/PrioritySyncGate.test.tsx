/*
 * Drives the gate through its whole life with fake timers and two mocked hooks: waiting, slow,
 * device full, then open. The steps build on each other within one render, so their order matters.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { Text } from '#/components/Text';
import { queryClient } from '#/library/signedIn/queryClient';
import { PrioritySyncGate } from './PrioritySyncGate';

/**
 * Hoisted, since `vi.mock` is moved above the imports and its factories need this object. The
 * mocked hooks read it at each call, so a change shows with the next render.
 */
const state = vi.hoisted(() => ({ isSynced: false, isDeviceFull: false }));
vi.mock('#/library/data/liveQueries', () => ({ usePrioritySyncStatus: () => state.isSynced }));
vi.mock('#/library/data/useIsDeviceFull', () => ({ useIsDeviceFull: () => state.isDeviceFull }));
vi.mock('#/components/signOut/useAskAndSignOut', () => ({ useAskAndSignOut: () => vi.fn() }));

beforeEach(() => {
  vi.useFakeTimers();
});

it('waits for the first data, offers to sign out when that takes long, and stays open afterwards', async () => {
  // A function, so that each rerender gets a new element: React may skip an element that is
  // identical to the last one.
  const gate = () => (
    <QueryClientProvider client={queryClient}>
      <PrioritySyncGate>
        <Text>العيادة</Text>
      </PrioritySyncGate>
    </QueryClientProvider>
  );
  const { rerender } = render(gate());
  // 29 s is still below the limit of 30 s; the 2 s added below pass it.
  await act(() => vi.advanceTimersByTimeAsync(29_000));
  screen.getByText('نُجهّز البيانات لأوّل استخدام');
  expect(screen.queryByRole('button')).toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(2000));
  screen.getByRole('button', { name: 'تسجيل الخروج ومحاولة الدخول مرة أخرى' });

  state.isDeviceFull = true;
  rerender(gate());
  screen.getByText('لا توجد مساحة كافية على هذا الجهاز');
  screen.getByRole('button', { name: 'إعادة المحاولة' });

  // The second round is the point: losing the synced status must not close the gate again.
  for (const isSynced of [true, false]) {
    state.isSynced = isSynced;
    rerender(gate());
    screen.getByText('العيادة');
  }
});
