/*
 * Plays layouts, touches and scrolling by hand on the row of `TabPages`, whose width and scroll
 * position the tests set themselves. Each test sends a size through the stubbed observer, waits
 * for the layout to be handled, and then checks `onTurn` or `scrollLeft`. Positions are negative,
 * as in right-to-left rows.
 */
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { TabPages } from './TabPages';

/**
 * The callback of the observer created last; calling it announces a new size.
 */
let tellSizes: (entries: { target: Element }[]) => void;
class Observer {
  constructor(tell: typeof tellSizes) {
    tellSizes = tell;
  }
  observe() {}
  unobserve() {}
}

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it('changes the page by a swipe, but not when the phone is rotated meanwhile', async () => {
  vi.stubGlobal('ResizeObserver', Observer);
  const turn = vi.fn();
  const { container } = render(
    <TabPages keys={['before', 'x-ray', 'after', 'letter']} index={1} onTurn={turn} isLocked={false} isQuick>
      {() => null}
    </TabPages>,
  );
  const row = container.firstElementChild as HTMLElement;
  // Redefines both values at once, as a rotation changes the width while the scroll position
  // stays.
  const place = (clientWidth: number, scrollLeft: number) => {
    Object.defineProperty(row, 'clientWidth', { value: clientWidth, configurable: true });
    Object.defineProperty(row, 'scrollLeft', { value: scrollLeft, configurable: true, writable: true });
  };
  place(844, -844);
  await act(async () => {
    tellSizes([{ target: row }]);
    await new Promise((resolve) => setTimeout(resolve, 20));
  });
  const touch = { identifier: 0, force: 1, target: row, pageX: 0, pageY: 0 };
  fireEvent.touchStart(row, { touches: [touch], changedTouches: [touch] });

  // 844 / 390 is about 2.16, which would round to page 2. The width differs from the 844 of the
  // last layout, though, so this scroll is ignored.
  place(390, -844);
  fireEvent.scroll(row);
  expect(turn).not.toHaveBeenCalled();
  // 1600 / 844 is about 1.9, which rounds to page 2. `isQuick` reports it during the scroll,
  // without waiting for rest.
  place(844, -1600);
  fireEvent.scroll(row);
  expect(turn).toHaveBeenCalledExactlyOnceWith(2);
});

it('stays at a page that was chosen while the layout was being measured', async () => {
  vi.stubGlobal('ResizeObserver', Observer);
  const pages = (index: number) => (
    <TabPages keys={['read', 'unread']} index={index} onTurn={() => {}} isLocked={false}>
      {() => null}
    </TabPages>
  );
  const { container, rerender } = render(pages(0));
  const row = container.firstElementChild as HTMLElement;
  Object.defineProperty(row, 'clientWidth', { value: 390 });
  tellSizes([{ target: row }]);
  // The layout announced above is handled only after this, so it must use the latest index, 1, and
  // not return to page 0.
  rerender(pages(1));
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(row.scrollLeft).toBe(-390);
});

it('opens a page that is chosen while a swipe is still moving to another one', async () => {
  vi.stubGlobal('ResizeObserver', Observer);
  const turn = vi.fn();
  const pages = (index: number) => (
    <TabPages keys={['first', 'second', 'third', 'last']} index={index} onTurn={turn} isLocked={false} isQuick>
      {() => null}
    </TabPages>
  );
  const { container, rerender } = render(pages(0));
  const row = container.firstElementChild as HTMLElement;
  Object.defineProperty(row, 'clientWidth', { value: 390 });
  await act(async () => {
    tellSizes([{ target: row }]);
    await new Promise((resolve) => setTimeout(resolve, 20));
  });
  const touch = { identifier: 0, force: 1, target: row, pageX: 0, pageY: 0 };
  fireEvent.touchStart(row, { touches: [touch], changedTouches: [touch] });
  // 250 / 390 is about 0.64, which rounds to page 1, so `onTurn` is called before the row gets
  // there.
  row.scrollLeft = -250;
  fireEvent.scroll(row);
  fireEvent.touchEnd(row, { touches: [], changedTouches: [touch] });
  expect(turn).toHaveBeenCalledExactlyOnceWith(1);

  rerender(pages(3));
  // Plays the browser moving on to page 1. The row has to return to page 3, at -3 * 390 = -1170,
  // without another turn.
  row.scrollLeft = -390;
  fireEvent.scroll(row);
  expect(row.scrollLeft).toBe(-1170);
  expect(turn).toHaveBeenCalledOnce();
});
