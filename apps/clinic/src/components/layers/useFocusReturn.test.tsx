import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { Modal } from './Modal';

const Opener = ({ name }: { name: string }) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        {name}
      </button>
      <Modal isOpen={isOpen} onClose={() => setIsOpen(false)} title={name} placement="center">
        {/* biome-ignore lint/a11y/noAutofocus: what the layer has to cope with */}
        <input autoFocus />
      </Modal>
    </>
  );
};

it('gives the focus back to what opened a layer whose field takes it at once', async () => {
  const user = userEvent.setup();
  render(['البريد', 'الهاتف'].map((name) => <Opener key={name} name={name} />));
  for (const name of ['البريد', 'الهاتف']) {
    const opener = screen.getByRole('button', { name });
    await user.click(opener);
    await expect.poll(() => document.activeElement?.tagName).toBe('INPUT');
    await user.keyboard('{Escape}');
    await expect.poll(() => document.activeElement).toBe(opener);
  }
});
