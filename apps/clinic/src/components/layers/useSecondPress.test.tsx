import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { Modal } from './Modal';

const Page = ({ onSignOut }: { onSignOut: () => void }) => {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <button type="button" aria-label="خروج" onClick={onSignOut} />
      <Modal isOpen={isOpen} onClose={() => {}} title="مريض" placement="bottom">
        <button type="button" aria-label="حفظ" onClick={() => setIsOpen(false)} />
      </Modal>
    </>
  );
};

it('keeps the second half of a double press from what lay beneath the layer', async () => {
  const signOut = vi.fn();
  render(<Page onSignOut={signOut} />);
  fireEvent.click(await screen.findByLabelText('حفظ'), { detail: 1 });
  fireEvent.click(screen.getByLabelText('خروج'), { detail: 2 });
  expect(signOut).not.toHaveBeenCalled();
  fireEvent.click(screen.getByLabelText('خروج'), { detail: 1 });
  expect(signOut).toHaveBeenCalledOnce();
});
