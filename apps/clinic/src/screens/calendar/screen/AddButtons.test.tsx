/*
 * Tests the floating buttons for adding things, which depend on the member's rights. The rights,
 * the form's state and the kind of input are observables shared by the whole app, so each test
 * sets what it needs and the clean-up puts the values back.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { taskForm$ } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';
import { AddButtons } from './AddButtons';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const rights = calendarRights$.peek();
beforeEach(async () => {
  clinic = await openTestClinic();
  // This selects the floating buttons instead of the joined ones in the header.
  isMouseDrivenUi$.set(false);
});
afterEach(async () => {
  calendarRights$.set(rights);
  taskForm$.isOpen.set(false);
  isMouseDrivenUi$.set(true);
  await clinic.close();
});

/**
 * Tasks are allowed in both cases. With `false` they are the only kind left, as blocked times
 * follow appointments here.
 */
const show = (canAddAppointments: boolean) => {
  calendarRights$.set({ ...rights, canAddAppointments, canAddBlockedTimes: canAddAppointments, canAddTasks: true });
  return clinic.show(
    <FabProvider>
      <AddButtons startDate={new Date()} ref={null} />
      <FabSlot />
    </FabProvider>,
  );
};
const labels = () => screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'));

// The menu opens with a delay, so its first lookup waits. The task's item is then there as well.
it('shows a floating button for appointments, and one with a menu of the rest', async () => {
  const user = await show(true);
  expect(labels()).toEqual(['إضافة موعد', 'المزيد من الخيارات']);
  await user.click(screen.getByTestId('add-more-button'));
  await screen.findByTestId('add-blocked');
  await user.click(screen.getByTestId('add-task'));
  expect(taskForm$.isOpen.get()).toBe(true);
});

it('shows a single floating button without a menu where a member may add only one kind', async () => {
  await show(false);
  expect(labels()).toEqual(['إضافة مهمة']);
});
