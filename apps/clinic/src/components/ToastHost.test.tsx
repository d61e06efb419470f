import { act, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '#test/windowMetrics';
import { ToastHost } from './ToastHost';
import { showToast } from './toast';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('gives a toast that takes the place of another all its time', () => {
  render(<ToastHost />, {
    wrapper: ({ children }) => <SafeAreaProvider initialMetrics={windowMetrics}>{children}</SafeAreaProvider>,
  });
  const show = () => act(() => showToast({ id: 'saved', text: 'تم الحفظ', durationMs: 5000 }));
  const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  show();
  wait(4000);
  show();
  wait(4000);
  expect(screen.getByText('تم الحفظ')).toBeTruthy();
  wait(1000);
  expect(screen.queryByText('تم الحفظ')).toBeNull();
});
