/*
 * Presses through a small page with a real `Modal` to check which clicks `useSecondPress` lets
 * through. The hook's module keeps the last press and the last closing between tests, so their
 * order matters: the first one needs a module that hasn't heard a press yet.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Modal } from './Modal';

const Page = ({ onSignOut }: { onSignOut: () => void }) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button type="button" aria-label="تعديل" onClick={() => setIsOpen(true)} onContextMenu={() => setIsOpen(true)} />
      <button type="button" aria-label="خروج" onClick={onSignOut} />
      <Modal isOpen={isOpen} onClose={() => setIsOpen(false)} title="مريض" placement="bottom">
        <button type="button" aria-label="حفظ" onClick={() => setIsOpen(false)} />
      </Modal>
    </>
  );
};

// The clock stands still, so that presses are quick on slow machines, too.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
});

const press = (element: Element, count: number, clientX = 100) => {
  const pointerDown = new MouseEvent('pointerdown', { bubbles: true, clientX });
  // With every press at time 0, only the place and the click count tell presses apart, however
  // long a rendering takes.
  Object.defineProperty(pointerDown, 'timeStamp', { value: 0 });
  fireEvent(element, pointerDown);
  fireEvent.click(element, { detail: count, clientX });
};

it('keeps the very first layer open, for which the opening press was not recorded', async () => {
  render(<Page onSignOut={() => {}} />);
  // A bare click without `pointerdown` leaves no recorded press, so the hook makes up one at an
  // unknown place.
  fireEvent.click(screen.getByLabelText('تعديل'));
  const save = await screen.findByLabelText('حفظ');
  await new Promise((resolve) => setTimeout(resolve));
  fireEvent.click(save, { detail: 1 });
  // The made-up press has NaN as its place. Its distance is never 25 or more, so this press counts
  // as the second half and the layer stays.
  press(document.body, 2);
  await new Promise((resolve) => setTimeout(resolve));
  expect(save.isConnected).toBe(true);
});

it('ignores the second half of a double press in the opened layer, beside it and on the page', async () => {
  const signOut = vi.fn();
  render(<Page onSignOut={signOut} />);
  const openLayer = async () => {
    press(screen.getByLabelText('تعديل'), 1);
    const button = await screen.findByLabelText('حفظ');
    // Presses beside a layer count from the next task on.
    await new Promise((resolve) => setTimeout(resolve));
    return button;
  };
  const save = await openLayer();
  press(document.body, 2);
  press(save, 2);
  expect(save.isConnected).toBe(true);
  press(save, 1);
  // The layer is closed by now, so the listener on the window stops this click: its count is 2,
  // and on the frozen clock 0 ms have passed since the closing.
  press(screen.getByLabelText('خروج'), 2);
  expect(signOut).not.toHaveBeenCalled();
  press(screen.getByLabelText('خروج'), 1);
  expect(signOut).toHaveBeenCalledOnce();

  const again = await openLayer();
  await waitFor(() => {
    // 200 pixels from the opening press at 100, beyond the reach of 25, so this is a press of its
    // own and closes the layer.
    press(document.body, 1, 300);
    expect(again.isConnected).toBe(false);
  });
});

it('ignores the end of the long press that opened a layer under the finger', async () => {
  render(<Page onSignOut={() => {}} />);
  const button = screen.getByLabelText('تعديل');
  fireEvent(button, new MouseEvent('pointerdown', { bubbles: true }));
  fireEvent.contextMenu(button);
  const save = await screen.findByLabelText('حفظ');
  // No `pointerdown` came since the one that opened the layer, so this click is taken for its end.
  fireEvent.click(save, { detail: 1 });
  expect(save.isConnected).toBe(true);
  // A count of 0 is what keys and screen readers send, and it passes even though the last press is
  // still the opener's.
  fireEvent.click(save, { detail: 0 });
  expect(save.isConnected).toBe(false);
});
