/*
 * Feeds the hook with made-up size events and checks its height against the default limits of 40
 * and 160.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useAutoGrowingText } from './useAutoGrowingText';

it('grows up to a limit, and is a line high again once it is emptied', () => {
  const { result, rerender } = renderHook((text: string) => useAutoGrowingText({ text }), { initialProps: 'a' });
  const report = (height: number) =>
    act(() => result.current.onContentSizeChange({ nativeEvent: { contentSize: { height, width: 300 } } } as never));
  report(90);
  expect(result.current.height).toBe(90);
  report(500);
  expect(result.current.height).toBe(160);
  // No size event follows: the empty text alone resets the height, during rendering.
  rerender('');
  expect(result.current.height).toBe(40);
});
