import { act, render, renderHook, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { expect, it, vi } from 'vitest';
import { lazyFunctions, lazyPart, prefetchParts, whenIdle } from './lazyPart';

it('draws at once what was read ahead, and waits for what was not', async () => {
  const makePart = () => lazyPart(async () => ({ default: ({ name }: { name: string }) => <p>{name}</p> }));
  lazyPart<object>(() => Promise.reject(new Error('No network')));
  const Menu = makePart();
  await prefetchParts();
  const Dialog = makePart();
  render(
    <>
      <Suspense fallback="menu is awaited">
        <Menu name="menu" />
      </Suspense>
      <Suspense fallback="dialog is awaited">
        <Dialog name="dialog" />
      </Suspense>
    </>,
  );
  expect(document.body.textContent).toBe('menudialog is awaited');
  expect(await screen.findByText('dialog')).toBeDefined();
});

it('reads ahead also what a later screen brings', async () => {
  await prefetchParts();
  const load = vi.fn(async () => ({ default: () => null }));
  lazyPart(load);
  await vi.waitFor(() => expect(load).toHaveBeenCalledOnce());
});

it('gives functions once they are wanted and there, also if the network was not', async () => {
  vi.useFakeTimers();
  const load = vi.fn(async () => ({ add: (a: number, b: number) => a + b }));
  load.mockRejectedValueOnce(new Error('No network')).mockRejectedValueOnce(new Error('No network'));
  const useFunctions = lazyFunctions(load);
  const { result, rerender } = renderHook(({ isWanted }) => useFunctions(isWanted), {
    initialProps: { isWanted: false },
  });
  await act(() => vi.advanceTimersByTimeAsync(1000));
  rerender({ isWanted: true });
  expect(result.current).toBeUndefined();
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(result.current?.add(1, 2)).toBe(3);
  expect(renderHook(() => useFunctions()).result.current?.add(1, 2)).toBe(3);
  vi.useRealTimers();
});

it('does not wait for ever for a quiet moment', async () => {
  vi.useFakeTimers();
  // As browsers do it whose computer is never idle.
  vi.stubGlobal('requestIdleCallback', (done: () => void, { timeout }: IdleRequestOptions = {}) => {
    if (timeout !== undefined) setTimeout(done, timeout);
  });
  const onQuiet = vi.fn();
  void whenIdle().then(onQuiet);
  await vi.advanceTimersByTimeAsync(2000);
  expect(onQuiet).toHaveBeenCalledOnce();
});
