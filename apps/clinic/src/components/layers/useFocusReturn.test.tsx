/*
 * Checks where the focus and the pressed keys go while layers open, load, fade out and overlap.
 * The first three cases go through the whole `Modal`; the last calls `useFocusMoves` directly, to
 * close layers in an order that is hard to reach by clicks.
 */
import { fireEvent, render, renderHook, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { Modal } from './Modal';
import { useFocusMoves } from './useFocusMoves';

const Opener = ({ name }: { name: string }) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        {name}
      </button>
      <Modal isOpen={isOpen} onClose={() => setIsOpen(false)} title={name} placement="center">
        {/* biome-ignore lint/a11y/noAutofocus: the case that is tested */}
        <input autoFocus />
      </Modal>
    </>
  );
};

it('returns the focus to the opener, also if a field of the layer takes it at once', async () => {
  const user = userEvent.setup();
  // Two openers, so that a return to a remembered earlier one would be noticed.
  render(['البريد', 'الهاتف'].map((name) => <Opener key={name} name={name} />));
  for (const name of ['البريد', 'الهاتف']) {
    const opener = screen.getByRole('button', { name });
    await user.click(opener);
    await expect.poll(() => document.activeElement?.tagName).toBe('INPUT');
    await user.keyboard('{Escape}');
    await expect.poll(() => document.activeElement).toBe(opener);
  }
});

it('presses nothing by a key that comes while a form fades out', async () => {
  const user = userEvent.setup();
  // Taken before the spy replaces it, since the mock calls the real function and would otherwise
  // call itself.
  const { getComputedStyle } = window;
  // Radix removes a closed layer at once if it has no animation. A name that appears only in the
  // closed state makes it wait for `animationend`.
  const animationName = (element: Element) => (element.matches('[data-state=closed]') ? 'fade' : 'none');
  const styles = vi
    .spyOn(window, 'getComputedStyle')
    .mockImplementation((element) =>
      Object.defineProperty(getComputedStyle(element), 'animationName', { get: () => animationName(element) }),
    );
  render(<Opener name="البريد" />);
  await user.click(screen.getByRole('button'));
  const panel = await screen.findByRole('dialog');
  await expect.poll(() => document.activeElement?.tagName).toBe('INPUT');
  await user.keyboard('{Escape}{Enter}');
  // Had Enter pressed the opener, the panel would be open again.
  expect(panel.dataset.state).toBe('closed');
  // No animation really runs here, so its end is sent by hand, with the name that Radix compares.
  fireEvent(panel, Object.assign(new Event('animationend'), { animationName: 'fade' }));
  await expect.poll(() => panel.isConnected).toBe(false);
  expect(screen.queryByRole('dialog')).toBeNull();
  styles.mockRestore();
});

it('keeps what is typed while a layer loads, until somebody presses something else', async () => {
  const heard: string[] = [];
  const { baseElement } = render(
    <Modal isOpen onClose={() => {}} title="دفعة" placement="center" initialFocusRef={{ current: null }}>
      <div aria-busy="true" />
    </Modal>,
  );
  const panel = await screen.findByRole('dialog');
  await expect.poll(() => document.activeElement).toBe(panel);
  panel.addEventListener('keydown', ({ key }) => heard.push(key));
  fireEvent.keyDown(panel, { key: 'Tab' });
  expect(heard).toEqual([]);
  fireEvent.pointerDown(baseElement);
  // Repeated until the hold has ended. That `ArrowDown` is the first key heard also shows that the
  // held Tab was dropped.
  await expect.poll(() => fireEvent.keyDown(panel, { key: 'ArrowDown' }) && heard[0]).toBe('ArrowDown');
});

it('returns the focus past a layer that was still closing when the next one opened', () => {
  const field = document.body.appendChild(document.createElement('button'));
  field.focus();
  const openLayer = () => {
    const panel = document.body.appendChild(document.createElement('button'));
    const { result } = renderHook(() => useFocusMoves({}));
    result.current.take(panel);
    const close = () => {
      // Removal comes first: it drops the focus to the body, and `giveBack` moves the focus only
      // from there.
      panel.remove();
      result.current.giveBack();
    };
    return { panel, close };
  };
  const list = openLayer();
  const form = openLayer();
  // The form was opened from the list's panel, which is now gone. Closing the list hands its own
  // opener, the field, on to the form, so that the last step can end there.
  list.close();
  expect(document.activeElement).toBe(form.panel);
  openLayer().close();
  expect(document.activeElement).toBe(form.panel);
  form.close();
  expect(document.activeElement).toBe(field);
  field.remove();
});
