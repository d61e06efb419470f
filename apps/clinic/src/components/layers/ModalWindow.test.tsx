import { act, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { aboveLayers } from '../../device/systemSheets';
import { ModalWindow } from './ModalWindow.ios.tsx';

vi.mock('react-native-screens', () => ({ FullWindowOverlay: ({ children }: { children: ReactNode }) => children }));

it('makes way on iPhones for what the system shows, and is there again with what was typed', async () => {
  render(
    <ModalWindow isShown onShow={() => {}} onBack={() => {}}>
      <input />
    </ModalWindow>,
  );
  const field = screen.getByRole<HTMLInputElement>('textbox');
  field.value = 'سامر';
  const isInReach = () => getComputedStyle(field.parentElement as HTMLElement).pointerEvents !== 'none';
  let refuse = () => {};
  await act(async () => {
    aboveLayers(() => new Promise((_, reject) => (refuse = reject))).catch(() => {});
    await aboveLayers(async () => {});
  });
  expect(isInReach()).toBe(false);
  await act(async () => refuse());
  expect(isInReach()).toBe(true);
  expect(screen.getByDisplayValue('سامر')).toBe(field);
});
