/*
 * Runs `useShownInRow` in a right-to-left browser row, with a fake `scrollTo` and hand-fed sizes
 * and offsets.
 */
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { useShownInRow } from './useShownInRow';

it('scrolls to an item again when the row grows, but not after the user has scrolled away', () => {
  // Stays the same object across renders, since the hook takes a new object for another item and
  // would scroll again.
  const place = { x: 100, width: 80 };
  const wrapper = ({ children }: { children: ReactNode }) => <LocaleProvider locale="ar-SY">{children}</LocaleProvider>;
  const { result } = renderHook(() => useShownInRow(place), { wrapper });
  const scrollTo = vi.fn();
  result.current.scrollProps.ref.current = { scrollTo } as unknown as ScrollView;
  const measure = (content: number) =>
    act(() => {
      result.current.scrollProps.onContentSizeChange(content);
      result.current.scrollProps.onLayout({ nativeEvent: { layout: { width: 300 } } } as LayoutChangeEvent);
    });
  const scrollBy = (x: number) =>
    act(() => result.current.scrollProps.onScroll({ nativeEvent: { contentOffset: { x } } } as never));

  // Right to left, browsers count backwards from the right edge.
  measure(600);
  // The row can move 600 - 300 = 300, so the wanted 64 from the left becomes -236.
  expect(scrollTo).toHaveBeenLastCalledWith({ x: 64 - 300, animated: true });
  scrollBy(64 - 300);
  measure(700);
  expect(scrollTo).toHaveBeenLastCalledWith({ x: 64 - 400, animated: true });

  scrollBy(0);
  measure(700);
  // The sizes are the same as at the last scroll, so the offset 0 stays as the user left it.
  expect(scrollTo).toHaveBeenCalledTimes(2);
});
