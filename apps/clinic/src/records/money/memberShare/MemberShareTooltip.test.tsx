/*
 * Renders the tooltip inside a test clinic, hovers over its default trigger and reads the
 * explanation as text.
 */
import { screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { MemberShareTooltip } from './MemberShareTooltip';

const clinic = await openTestClinic();
afterEach(() => clinic.close());

it('explains a share of what was paid, less a share of the expenses', async () => {
  const input = { paidByPatient: 600, profitShare: 0.4, expenses: 100, expenseShare: 0.125 };
  const user = await clinic.show(<MemberShareTooltip input={input} currency="USD" />);
  await user.hover(screen.getByText('من أصل'));
  const text = (await screen.findByRole('tooltip')).textContent;
  // Drops the direction marks, currency signs and parentheses, so that the comparison covers just
  // numbers, operators and Arabic words.
  expect(text?.replace(/[^\d.%\u2212\p{Script=Arabic} ]/gu, '')).toBe('40% من 600 \u2212 12.5% من 100 النفقات');
});
