/*
 * Checks how long toasts stay and where the focus goes, with a fake clock in place of real
 * waiting. Toasts are put in a list that the tests share, so each test runs until its own toast is
 * gone.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '#test/windowMetrics';
import { ToastHost } from './ToastHost';
import { showToast } from './toast';

beforeEach(() => void vi.useFakeTimers());
// Unmounts first, so that timers made by the fake clock are cleared while it is still in place.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * `act` lets React draw what the timers changed before the next check.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
/**
 * The plain input is where the focus starts and has to return.
 */
const draw = () =>
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <input />
      <ToastHost />
    </SafeAreaProvider>,
  );

// The second call at 4000 ms starts the 5000 ms anew: the toast is still there at 8000, when the
// first timer would long have ended it, and gone at 9000.
it('shows a toast that replaces another for its full time', () => {
  draw();
  const show = () => act(() => showToast({ id: 'saved', text: 'تم الحفظ', durationMs: 5000 }));
  show();
  wait(4000);
  show();
  wait(4000);
  expect(screen.getByText('تم الحفظ')).toBeTruthy();
  wait(1000);
  expect(screen.queryByText('تم الحفظ')).toBeNull();
});

// Tab gives the focus back and the toast's time starts again, so it is still there 4000 ms later
// for the second F8.
it('moves the focus to a toast’s action with F8, keeps the toast while it has the focus, and returns the focus', () => {
  draw();
  const field = screen.getByRole('textbox');
  const undo = vi.fn();
  const press = (key: string) => fireEvent.keyDown(document.activeElement ?? document.body, { key });
  act(() => showToast({ id: 'done', text: 'أُنجزت المهمة', action: { label: 'تراجع', onPress: undo } }));
  act(() => field.focus());
  press('F8');
  const button = screen.getByRole('button', { name: 'تراجع' });
  expect(document.activeElement).toBe(button);
  wait(20_000);
  press('Tab');
  expect(document.activeElement).toBe(field);
  wait(4000);
  press('F8');
  fireEvent.click(button);
  expect(undo).toHaveBeenCalledOnce();
  expect(document.activeElement).toBe(field);
  expect(screen.queryByText('أُنجزت المهمة')).toBeNull();
});

// Time under the mouse doesn't count: 20 seconds pass, and the toast still stays a while after the
// pointer leaves.
it('keeps an error while the mouse is over it', () => {
  draw();
  act(() => showToast({ id: 'failed', text: 'تعذّر الحفظ', tone: 'error' }));
  const toast = screen.getByRole('alert');
  fireEvent.pointerEnter(toast);
  wait(20_000);
  expect(toast.isConnected).toBe(true);
  fireEvent.pointerLeave(toast);
  wait(5000);
  expect(toast.isConnected).toBe(false);
});
