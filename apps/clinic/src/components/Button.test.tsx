/*
 * Checks the name by which a Button is announced inside a named row, and how it behaves once it
 * turns busy or disabled while the keyboard is on it. Both tests look the button up by its role,
 * so they see what assistive technology would. The second renders one button, focuses it and then
 * changes its state in place.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { Button, ButtonText } from './Button';
import { RowNameContext } from './rowName';

// Without this the buttons of one test would still be in the page for the next, and `getByRole`
// fails on several matches.
afterEach(cleanup);

/**
 * A component's words are unknown to Button before it is drawn, so it sets no label of its own and
 * the name comes from the drawn content.
 */
const Sum = () => '500';

it('is spoken with the name of its row, and never without some of its own words', () => {
  render(
    <RowNameContext value="تاج">
      <Button>
        <ButtonText>دفع</ButtonText>
      </Button>
      <Button>
        <ButtonText>
          دفع <Sum />
        </ButtonText>
      </Button>
    </RowNameContext>,
  );
  screen.getByRole('button', { name: 'دفع: تاج' });
  screen.getByRole('button', { name: 'دفع 500' });
});

it.each([
  [{ isLoading: true }, 'aria-busy'],
  [{ isDisabled: true }, 'aria-disabled'],
])('keeps the keyboard’s place when it becomes %o, says so, and ignores presses', async (state, said) => {
  const press = vi.fn();
  const save = (now: object) => (
    <Button {...now} onPress={press}>
      <ButtonText>حفظ</ButtonText>
    </Button>
  );
  // The focus has to come before the change of state, because Button holds back `disabled` only
  // while it has the focus. This first press also proves that the handler works, so the unchanged
  // count at the end means something.
  const { rerender } = render(save({}));
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  expect(press).toHaveBeenCalledOnce();

  rerender(save(state));
  const button = screen.getByRole<HTMLButtonElement>('button');
  // A browser takes the focus from a disabled button.
  expect([button.disabled, document.activeElement === button]).toEqual([false, true]);
  expect(button.getAttribute(said)).toBe('true');
  await userEvent.keyboard('{Enter}');
  await userEvent.click(button);
  expect(press).toHaveBeenCalledOnce();
});
