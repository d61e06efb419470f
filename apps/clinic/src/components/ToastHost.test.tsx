import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '#test/windowMetrics';
import { ToastHost } from './ToastHost';
import { showToast } from './toast';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
const draw = () =>
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <input />
      <ToastHost />
    </SafeAreaProvider>,
  );

it('gives a toast that takes the place of another all its time', () => {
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

it('leads the keyboard to what can be taken back, keeps it while it is there, and leads it back', () => {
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

it('keeps an error that somebody is reading under the mouse', () => {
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
