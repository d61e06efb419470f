/*
 * Mounts the iOS window around one text field in a DOM and watches, through that field's parent,
 * whether presses can still reach it while tasks passed to `aboveLayers` are pending.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { GestureRoot } from '#/device/gestures/GestureRoot.tsx';
import { aboveLayers } from '#/device/systemSheets';
import { ModalWindow } from './ModalWindow.ios.tsx';

vi.mock('react-native-screens', () => ({ FullWindowOverlay: ({ children }: { children: ReactNode }) => children }));

let field: HTMLInputElement;
/**
 * With the overlay mocked away, the field's parent is the window's own `View`, whose
 * `pointerEvents` changes when it hides.
 */
const isInReach = () => getComputedStyle(field.parentElement as HTMLElement).pointerEvents !== 'none';

beforeEach(() => {
  render(
    <ModalWindow isShown onShow={() => {}} onBack={() => {}}>
      <input />
    </ModalWindow>,
  );
  field = screen.getByRole('textbox');
  field.value = 'سامر';
});
afterEach(() => void vi.useRealTimers());

// The second call finishes while the first is pending, so one ended sheet must not reveal the
// window. A rejection must count as an end too.
it('is hidden on iPhones while the system shows a sheet, and keeps what was typed', async () => {
  let refuse = () => {};
  await act(async () => {
    aboveLayers(() => new Promise((_, reject) => (refuse = reject))).catch(() => {});
    await aboveLayers(async () => {});
  });
  expect(isInReach()).toBe(false);
  await act(async () => refuse());
  expect(isInReach()).toBe(true);
  // Getting the same element back proves that hiding didn't remount the field.
  expect(screen.getByDisplayValue('سامر')).toBe(field);
});

it('is shown again at the next touch if the system never reports that its sheet has closed', async () => {
  // Only the clock is faked, so promises still settle by themselves.
  vi.useFakeTimers({ toFake: ['Date'] });
  render(
    <GestureRoot>
      <button type="button" />
    </GestureRoot>,
  );
  const touchPage = () =>
    act(async () => fireEvent.touchStart(screen.getByRole('button'), { changedTouches: [{ identifier: 1 }] }));
  await act(async () => void aboveLayers(() => new Promise(() => {})));
  // The sheet is still on its way.
  await touchPage();
  expect(isInReach()).toBe(false);
  vi.setSystemTime(Date.now() + 5000);
  await touchPage();
  expect(isInReach()).toBe(true);
});
