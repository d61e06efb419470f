/*
 * Renders the line by itself over a test clinic and checks that a press shows just the kind of
 * time that was counted, both with and without a mouse.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { hideOffDays$, hideOffHours$ } from '../workHours/calendarHours';
import { HiddenItemsLine } from './HiddenItemsLine';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

it.each([true, false])('tells what is hidden, and shows it at a press, with a mouse: %s', async (hasMouse) => {
  isMouseDrivenUi$.set(hasMouse);
  hideOffDays$.set(true);
  // Both kinds start hidden, so a press that showed too much would be noticed.
  hideOffHours$.set(true);
  const user = await clinic.show(<HiddenItemsLine beforeWork={null} afterWork="موعدان" onOffDays={null} />);
  await user.click(screen.getByRole('button', { name: /بعد الدوام: موعدان/ }));
  // Only afterWork was given: the hours are shown again, while the days off stay hidden.
  expect([hideOffDays$.peek(), hideOffHours$.peek()]).toEqual([true, false]);
});
