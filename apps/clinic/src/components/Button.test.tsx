import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { Button, ButtonText } from './Button';

it('keeps the keyboard’s place while it is busy, and ignores presses', async () => {
  const press = vi.fn();
  const save = (isLoading: boolean) => (
    <Button isLoading={isLoading} onPress={press}>
      <ButtonText>حفظ</ButtonText>
    </Button>
  );
  const { rerender } = render(save(false));
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  expect(press).toHaveBeenCalledOnce();

  rerender(save(true));
  const button = screen.getByRole<HTMLButtonElement>('button', { busy: true });
  // A browser takes the focus from a disabled button.
  expect([button.disabled, document.activeElement === button]).toEqual([false, true]);
  await userEvent.keyboard('{Enter}');
  await userEvent.click(button);
  expect(press).toHaveBeenCalledOnce();
});
