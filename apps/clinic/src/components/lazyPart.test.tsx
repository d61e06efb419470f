import { act, render, renderHook, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { lazyFunctions, lazyPart, prefetchParts, whenIdle } from './lazyPart';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('renders a prefetched part at once, and suspends for another', async () => {
  const makePart = () => lazyPart(async () => ({ default: ({ name }: { name: string }) => <p>{name}</p> }));
  // A part that fails doesn't keep the others from being prefetched.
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

it('also prefetches parts that are registered later', async () => {
  await prefetchParts();
  const load = vi.fn(async () => ({ default: () => null }));
  lazyPart(load);
  await vi.waitFor(() => expect(load).toHaveBeenCalledOnce());
});

it('returns lazy functions once they are wanted and loaded, and tries again after a failure', async () => {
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
});

it('resolves `whenIdle` after a while on a device that is never idle', async () => {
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
