/*
 * Presses an `InlineAction` in a test clinic, to check that a missing right blocks it and that its
 * underline follows `isMouseDrivenUi$`.
 */
import { screen } from '@testing-library/react';
import { act } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { InlineAction } from './InlineAction';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

it('does nothing without the right', async () => {
  for (const whose of ['own', 'non_own']) clinic.refused.add(`${whose}_transactions.add`);
  const settle = vi.fn();
  const user = await clinic.show(
    <InlineAction ability={{ on: 'transactions', action: 'add_any' }} onPress={settle}>
      تسوية الرصيد
    </InlineAction>,
  );
  // May find nothing: the test accepts a button that is hidden as well as one that ignores the
  // click.
  const settling = screen.queryByText('تسوية الرصيد');
  if (settling) await user.click(settling);
  expect(settle).not.toHaveBeenCalled();
});

it('is underlined only with a mouse', async () => {
  const look = vi.fn();
  const user = await clinic.show(<InlineAction onPress={look}>التفاصيل</InlineAction>);
  await user.click(screen.getByText('التفاصيل'));
  expect(look).toHaveBeenCalledOnce();
  // Looks the text up at each call, so that the second check reads the style after the change.
  const underline = () => screen.getByText('التفاصيل').style.textDecoration;
  expect(underline()).toContain('underline');
  // Needs `act`, as the change comes from outside React and must be rendered before the next
  // check.
  act(() => isMouseDrivenUi$.set(false));
  expect(underline()).not.toContain('underline');
});
