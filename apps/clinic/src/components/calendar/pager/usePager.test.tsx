/*
 * Checks the pager as a conversation with its caller: a swipe requests a page through
 * `onPageChange`, and the slot changes only when the caller renders that page. The hook runs alone
 * in the first three tests, and `show` plays the caller. The last test renders it with
 * `PagerTrack` to see which pages can be reached.
 */
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { CalendarPage } from '../weekView.types';
import { PagerTrack } from './PagerTrack';
import { usePager } from './usePager';

const WIDTH = 1000;
const pageOf = (week: number) =>
  ({ axis: { rangeStart: new Date(2026, 2, 7 * week) }, spans: [] }) as unknown as CalendarPage;

const openPager = () => {
  const onPageChange = vi.fn();
  const propsOf = (week: number) => ({
    direction: 'rtl' as const,
    step: WIDTH,
    page: pageOf(week),
    neighbours: { previous: pageOf(week - 1), next: pageOf(week + 1) },
    onPageChange,
  });
  const { result, rerender } = renderHook(usePager, { initialProps: propsOf(5) });
  return {
    onPageChange,
    show: (week: number) => rerender(propsOf(week)),
    at: () => ({ slot: result.current.slot, position: result.current.position.get() }),
    // Without speed at the release, distance alone decides: 600 of 1000 points is 0.6 and rounds
    // to the next page.
    throwPage: (distance: number) =>
      act(() => {
        result.current.swipe(distance);
        result.current.release(0);
      }),
  };
};

it('requests the next page after a swipe, and glides to it when it is shown', async () => {
  const { onPageChange, show, at, throwPage } = openPager();
  throwPage(600);
  expect(onPageChange.mock.calls).toEqual([[1]]);
  show(6);
  // The glide to 1 began at the release. Showing the page finds the pager already heading there,
  // so it neither jumps nor starts again.
  expect(at()).toEqual({ slot: 1, position: 0.6 });
  await waitFor(() => expect(at()).toEqual({ slot: 1, position: 1 }));
});

it('requests no further page until the last requested one is shown', async () => {
  const { onPageChange, show, at, throwPage } = openPager();
  throwPage(600);
  // The first request is still open, so this swipe only glides back to page 1.
  throwPage(-1500);
  expect(onPageChange).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(at().position).toBe(1));
  show(6);
  throwPage(-600);
  expect(onPageChange).toHaveBeenLastCalledWith(-1);
});

it('glides to a neighbouring page, and jumps to any other', async () => {
  const { show, at } = openPager();
  show(4);
  expect(at()).toEqual({ slot: -1, position: 0 });
  await waitFor(() => expect(at()).toEqual({ slot: -1, position: -1 }));
  // Week 20 is later, so the slot goes from -1 to 0, but week 4 isn't its neighbour and the
  // position is set without a glide.
  show(20);
  expect(at()).toEqual({ slot: 0, position: 0 });
});

function Weeks({ isSwiped }: { isSwiped: boolean }) {
  const neighbours = isSwiped ? { previous: pageOf(4), next: pageOf(6) } : undefined;
  const pager = usePager({ direction: 'rtl', step: WIDTH, page: pageOf(5), neighbours });
  return (
    <PagerTrack pager={pager} hasTabStops>
      {(place) => <button type="button" aria-label={`week ${5 + place}`} />}
    </PagerTrack>
  );
}

it('keeps neighbouring pages from pointers, keys and screen readers', () => {
  const { rerender } = render(<Weeks isSwiped={false} />);
  expect(screen.getAllByLabelText(/week/)).toHaveLength(1);
  rerender(<Weeks isSwiped />);
  expect(screen.getAllByLabelText(/week/)).toHaveLength(3);
  // The query by role skips `aria-hidden` elements, so it finds just one button, while the query
  // by label finds all three.
  expect(screen.getByRole('button').ariaLabel).toBe('week 5');
  expect(screen.getByLabelText('week 6').closest('[inert]')).toBeTruthy();
  expect(screen.getByLabelText('week 5').closest('[inert]')).toBeNull();
});
