/*
 * Tests the boundaries by what the user can see: a failing panel beside healthy content, and the
 * root fallback at its time limits.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Text } from 'react-native';
import { afterEach, expect, it, vi } from 'vitest';
import { RootLoadingFallback } from './RootLoadingFallback';
import { ThemedSuspenseAndErrorBoundary } from './ThemedSuspenseAndErrorBoundary';

/**
 * Read on each render of Panel, so a test can repair the panel between the failure and the retry.
 */
let isBroken = true;
const Panel = () => {
  if (isBroken) throw new Error('no rows');
  return <Text>الدفعات</Text>;
};

afterEach(() => {
  isBroken = true;
  vi.useRealTimers();
});

it('keeps a failure to its own part of the screen, and tries again when asked', async () => {
  // React logs errors even when a boundary catches them; this keeps the expected one out of the
  // test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  render(
    <>
      <Text>المريض</Text>
      <ThemedSuspenseAndErrorBoundary variant="compact">
        <Panel />
      </ThemedSuspenseAndErrorBoundary>
    </>,
  );
  expect(screen.getByText('المريض')).toBeTruthy();
  // Reloading is offered only by a global boundary or for code that didn't load, and this is
  // neither.
  expect(screen.queryByText('إعادة تحميل التطبيق')).toBeNull();
  isBroken = false;
  await userEvent.click(screen.getByText('إعادة المحاولة'));
  expect(screen.getByText('الدفعات')).toBeTruthy();
});

it('shows nothing for a quick load and a way out of one that hangs', () => {
  vi.useFakeTimers();
  render(<RootLoadingFallback />);
  act(() => void vi.advanceTimersByTime(399));
  expect(screen.queryByTestId('root-loading-fallback')).toBeNull();
  act(() => void vi.advanceTimersByTime(1));
  expect(screen.getByTestId('root-loading-fallback')).toBeTruthy();
  // 399 + 1 + 9,600 makes 10,000 ms, exactly the limit.
  act(() => void vi.advanceTimersByTime(9_600));
  expect(screen.getByText('إعادة تحميل التطبيق')).toBeTruthy();
});
