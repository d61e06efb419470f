/*
 * Renders the filters drawer against a test clinic database and follows one save of the sharing
 * settings through it. The dialog is opened from the options menu, and a second calendar arrives
 * while it is still open. Saving must write the user's own change, leave the new calendar as it
 * was linked, and keep the drawer mounted.
 */
import { act, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useLegacyAppointmentFilters$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import { defaultCalendarVisibility } from '../filters/calendarScopes';
import { Filters } from '../filters/Filters';
import { filtersDrawerOpen$ } from '../filters/filtersDrawer';

/**
 * Vitest lifts vi.mock above the other statements, so the function its factory uses has to be
 * hoisted as well.
 */
const status = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { googleCalendar: { status: { query: status } } } }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  useLegacyAppointmentFilters$.set(true);
  status.mockResolvedValue({ connected: true, needsReauth: false, googleAccountEmail: 'rana@gmail.test' });
  clinic = await openTestClinic();
  await clinic.insert('user_external_calendars', { id: 'main', user_id: 'rana', visibility: 'team', is_primary: 1 });
});
afterEach(async () => {
  await clinic.close();
  // The drawer's state lives outside the clinic, so closing the clinic does not reset it.
  filtersDrawerOpen$.set(false);
});

it('is shown in the filters drawer, which stays open while sharing settings are saved', async () => {
  filtersDrawerOpen$.set(true);
  const onChange = vi.fn();
  const user = await clinic.show(
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <Filters
        values={defaultFormValues}
        onChange={onChange}
        calendarVisibility={defaultCalendarVisibility}
        onCalendarVisibilityChange={() => {}}
      />
    </UserProvider>,
  );
  await user.click(await screen.findByTestId('external-calendars-options'));
  await user.click(await screen.findByText('تعديل إعدادات المشاركة'));
  const sharing = within(await screen.findByTestId('calendar-sharing'));
  // Only 'main' exists so far, so the name matches a single box. It starts as 'team', and the
  // click unticks it.
  await user.click(sharing.getByRole('checkbox', { name: '(تقويم بدون اسم)' }));
  // Another one is linked meanwhile.
  await clinic.insert('user_external_calendars', { id: 'new', user_id: 'rana', visibility: 'team', is_primary: 0 });
  await act(() => clinic.sync());
  // Neither calendar has a details row, so both carry the same label. Waiting for two boxes proves
  // that the new one reached the open form before the save.
  await waitFor(() => expect(sharing.getAllByRole('checkbox', { name: '(تقويم بدون اسم)' })).toHaveLength(2));
  await user.click(sharing.getByTestId('form-save'));
  await waitFor(() => expect(screen.queryByTestId('calendar-sharing')).toBeNull());
  const stored = clinic.db.selectFrom('user_external_calendars').select(['id', 'visibility']).orderBy('id');
  expect((await stored.execute()).map(Object.values)).toEqual([
    ['main', 'private'],
    ['new', 'team'],
  ]);
  // Sharing is stored per calendar and is not a filter value, so the form must not report a
  // change.
  expect(onChange).not.toHaveBeenCalled();
  expect(screen.getByTestId('external-calendars')).toBeTruthy();
});
