/*
 * Checks how lazily loaded code behaves when it is prefetched, late or failing: parts, pages,
 * functions and the wait for an idle device. Most tests use fake timers and a load that fails
 * until its network is switched back on. The queue of parts to prefetch belongs to the module and
 * outlives each test, so a part made after a finished prefetch starts another one by itself.
 */
import { act, createEvent, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { type ReactNode, Suspense } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { lazyPage } from './boundaries/lazyPage';
import { holdUntilFocus } from './layers/heldKeys';
import { lazyFunctions, lazyPart, prefetchParts, whenIdle } from './lazyPart';
import { toasts$ } from './toast';

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}));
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
  // Made after the prefetch, it is registered at once, but its loading first waits for an idle
  // moment. So it isn't there for the rendering below and suspends, while `Menu` renders without
  // its fallback.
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

/** Gives a part of words that can't be loaded before the network is back. */
const makeLoad = (words: string) => {
  // An object, so that a test can switch the network on after the load function was handed over.
  const network = { isBack: false };
  const load = async () => {
    if (!network.isBack) throw Object.assign(new Error('Loading module failed'), { name: 'AsyncRequireError' });
    return {
      default: ({ isOpen = true }: { isOpen?: boolean; onClose?: () => void }) => isOpen && <Text>{words}</Text>,
    };
  };
  return { network, load };
};
/**
 * The async variant also lets promises settle between timers, and `act` applies the state updates
 * that follow from them.
 */
const seconds = (count: number) => act(() => vi.advanceTimersByTimeAsync(count * 1000));
const renderBeside = (part: ReactNode) =>
  render(
    <>
      <Text>clinic </Text>
      <Suspense>{part}</Suspense>
    </>,
  );

it('leaves a notice out that is not loaded, until it is', async () => {
  vi.useFakeTimers();
  const { network, load } = makeLoad('notice');
  const Notice = lazyPart(load);
  renderBeside(<Notice />);
  await seconds(20);
  expect(document.body.textContent).toBe('clinic ');
  network.isBack = true;
  // Failed parts without `onClose` are tried again every 5000 ms, so one attempt falls into this
  // span.
  await seconds(5);
  expect(document.body.textContent).toBe('clinic notice');
});

it('tells people that a dialog is not loaded, and opens it when they press again', async () => {
  vi.useFakeTimers();
  const { network, load } = makeLoad('dialog');
  const Dialog = lazyPart(load);
  const onClose = vi.fn();
  const dialog = (isOpen: boolean) => (
    <Suspense>
      <Dialog isOpen={isOpen} onClose={onClose} />
    </Suspense>
  );
  holdUntilFocus();
  const { rerender } = render(dialog(true));
  const isTabFree = (timeStamp: number) => {
    const press = createEvent.keyDown(document.body, { key: 'Tab' });
    // `fireEvent` returns false if a listener prevented the default, which means that the key was
    // held back.
    return fireEvent(document.body, Object.defineProperty(press, 'timeStamp', { value: timeStamp }));
  };
  expect(isTabFree(2000)).toBe(false);
  await seconds(1);
  expect(onClose).toHaveBeenCalledOnce();
  // Whoever is still typing for the dialog presses nothing else.
  expect([2900, 3800, 5000, 5100].map(isTabFree)).toEqual([false, false, true, true]);
  expect(toasts$.peek()).toMatchObject([{ text: expect.stringContaining('تعذّر التحميل') }]);
  rerender(dialog(false));
  network.isBack = true;
  rerender(dialog(true));
  await seconds(1);
  expect(document.body.textContent).toBe('dialog');
});

it('says in the place of a page that it is not loaded, and loads it when people try again', async () => {
  vi.useFakeTimers();
  const { network, load } = makeLoad('page');
  const Page = lazyPage(load);
  renderBeside(<Page />);
  // The first round tries again without a network and must end at the same message; the second has
  // the network back before the press.
  for (const isBack of [false, true]) {
    await seconds(1);
    expect(document.body.textContent).toMatch(/^clinic تعذّر التحميل/);
    network.isBack = isBack;
    fireEvent.click(screen.getByText('إعادة المحاولة'));
  }
  await seconds(1);
  expect(document.body.textContent).toBe('clinic page');
});

it('also prefetches parts that are registered later', async () => {
  await prefetchParts();
  // Nothing renders this part, so only the prefetch can call its load function.
  const load = vi.fn(async () => ({ default: () => null }));
  lazyPart(load);
  await vi.waitFor(() => expect(load).toHaveBeenCalledOnce());
});

it('returns lazy functions once they are wanted and loaded, and tries again after a failure', async () => {
  vi.useFakeTimers();
  const load = vi.fn(async () => ({ add: (a: number, b: number) => a + b }));
  // An idle prefetch may use up one of these failures before the hook asks.
  load.mockRejectedValueOnce(new Error('No network')).mockRejectedValueOnce(new Error('No network'));
  const useFunctions = lazyFunctions(load);
  const { result, rerender } = renderHook(({ isWanted }) => useFunctions(isWanted), {
    initialProps: { isWanted: false },
  });
  await act(() => vi.advanceTimersByTimeAsync(1000));
  rerender({ isWanted: true });
  expect(result.current).toBeUndefined();
  // Attempts are 5000 ms apart. Even if both failures fall on the hook, its third attempt at
  // 10,000 ms succeeds.
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(result.current?.add(1, 2)).toBe(3);
  // A component mounted later gets the loaded module in its first rendering, without waiting for
  // an effect.
  expect(renderHook(() => useFunctions()).result.current?.add(1, 2)).toBe(3);
});

it('resolves `whenIdle` after a while on a device that is never idle', async () => {
  vi.useFakeTimers();
  // As browsers do it whose computer is never idle.
  vi.stubGlobal('requestIdleCallback', (done: () => void, { timeout }: IdleRequestOptions = {}) => {
    // Calls back only at the timeout, so without the cap of 1000 ms in `whenIdle` the promise
    // would stay pending.
    if (timeout !== undefined) setTimeout(done, timeout);
  });
  const onQuiet = vi.fn();
  void whenIdle().then(onQuiet);
  await vi.advanceTimersByTimeAsync(2000);
  expect(onQuiet).toHaveBeenCalledOnce();
});
