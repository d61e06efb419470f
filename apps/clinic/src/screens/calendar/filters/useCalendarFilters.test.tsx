/*
 * Runs the calendar's filter hook together with the quick filters and the drawer, on a test clinic
 * and a simulated address. Clicks change the address through the mocked router, the observable
 * renders the screen again, and the hook reads the new parameters. The tests then look at the
 * address or at what the hook returned last, which Calendar copies into variables outside the
 * component.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ViewportProvider } from '#/components/viewport';
import { useLegacyAppointmentFilters$ } from '#/library/flags/featureFlags';
import { clearRememberedUrlState } from '#/library/lists/urlState/createRestoreController';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { AppointmentQuickFilters } from './AppointmentQuickFilters';
import { Filters } from './Filters';
import { useCalendarFilters } from './useCalendarFilters';
import { useInitialAppointmentFormValues } from './useInitialAppointmentFormValues';

type Params = Record<string, string>;
const address$ = observable<{ params: Params }>({ params: {} });
/**
 * Merges as the router does: parameters that aren't named stay, and undefined removes one. A
 * cleared filter thus leaves no key behind, which the comparisons with `{}` depend on.
 */
const setParams = (changed: Record<string, string | undefined>) => {
  const merged = Object.entries({ ...address$.peek().params, ...changed }).filter(([, text]) => text !== undefined);
  address$.set({ params: Object.fromEntries(merged) as Params });
};
// Vitest moves this call above the imports. The mock may still use address$ and setParams, because
// they are only read when a component calls these hooks, after both exist.
vi.mock('expo-router', () => ({
  useLocalSearchParams: () => useValue(address$).params,
  useRouter: () => ({ setParams }),
  useIsFocused: () => true,
}));

const [RANA, SAMER] = ['0b0e7a3c-5d1f-4c6e-9a57-1f2e3d4c5b6a', '1b0e7a3c-5d1f-4c6e-9a57-1f2e3d4c5b6a'];
/**
 * Observable, so that a test can switch the clinic while the screen stays mounted.
 */
const clinic$ = observable('clinic');

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let current: ReturnType<typeof useCalendarFilters>;
let booking: ReturnType<typeof useInitialAppointmentFormValues>;
/**
 * One entry for each render, so that even a single render with mixed-up filters is noticed.
 */
const read: string[] = [];

const Calendar = () => {
  current = useCalendarFilters();
  booking = useInitialAppointmentFormValues();
  const { organizationId, filters } = current.itemsFilter;
  read.push(`${organizationId}: ${filters.assignedOrganizationMemberIds} ${booking.initialValues.patient_profile_id}`);
  const calendars = { calendarVisibility: current.visibility, onCalendarVisibilityChange: current.setVisibility };
  return (
    <>
      <AppointmentQuickFilters filters={current.filters} setFilters={current.setFilters} {...calendars} />
      <Filters values={current.filters} onChange={current.setFilters} {...calendars} />
    </>
  );
};
const Screen = () => (
  <UserProvider value={{ userId: 'user-rana' } as never}>
    <OrganizationProvider value={{ organizationId: useValue(clinic$) } as OrganizationContextValue}>
      <ViewportProvider width={1440} height={900}>
        <Calendar />
      </ViewportProvider>
    </OrganizationProvider>
  </UserProvider>
);

beforeEach(async () => {
  // Filters remembered from the previous test would otherwise be restored into the empty address.
  clearRememberedUrlState();
  address$.set({ params: {} });
  clinic$.set('clinic');
  read.length = 0;
  useLegacyAppointmentFilters$.set(true);
  clinic = await openTestClinic();
  // Rana is the viewer, by the user id that Screen provides. Two doctors are the fewest for which
  // doctorPills returns pills.
  await addMember(clinic.db, { id: RANA, user_id: 'user-rana', first_name: 'رنا' });
  await addMember(clinic.db, { id: SAMER, user_id: 'user-samer', first_name: 'سامر' });
});
afterEach(() => clinic.close());

it('sets a filter by a pill, and clears all by "الكل"', async () => {
  const user = await clinic.show(<Screen />);
  await user.click(await screen.findByRole('checkbox', { name: 'سامر' }));
  expect(address$.peek().params).toEqual({ doctor: SAMER });
  await user.click(screen.getByRole('checkbox', { name: 'الكل' }));
  expect(address$.peek().params).toEqual({});
});

it('applies the drawer’s filters only at "تطبيق", and leaves the others', async () => {
  // The chair is a field of the drawer; tasks and ownCalendar aren't, so they have to outlast the
  // clearing.
  address$.set({ params: { tasks: 'none', chair: '__empty__', ownCalendar: 'a' } });
  const user = await clinic.show(<Screen />);
  await user.click(screen.getByTestId('appointment-filters-button'));
  await user.click(await screen.findByText('إزالة التصفية'));
  // Clearing has only changed the drawer's draft so far, and the address still has the chair.
  expect(address$.peek().params.chair).toBe('__empty__');
  await user.click(screen.getByText('تطبيق'));
  await waitFor(() => expect(address$.peek().params).toEqual({ tasks: 'none', ownCalendar: 'a' }));
  await waitFor(() => expect(screen.queryByText('تطبيق')).toBeNull());
});

it('never applies one clinic’s filters to another, and keeps the day', async () => {
  // The doctor and the patient to book for belong to one clinic, whereas the shown day is
  // remembered per user for all clinics.
  address$.set({ params: { day: '2026-03-05', doctor: SAMER, bookingForPatientId: 'patient' } });
  await clinic.show(<Screen />);
  await act(async () => clinic$.set('other'));
  expect(address$.peek().params).toEqual({ day: '2026-03-05' });
  // The set ignores how often each state was rendered. One render of the other clinic with the old
  // doctor or patient would add a third entry.
  expect(new Set(read)).toEqual(new Set([`clinic: ${SAMER} patient`, 'other: null null']));
});

it('hides all tasks when nobody has the chosen role, and returns the same object for the same meaning', async () => {
  address$.set({ params: { taskRole: 'assistant', blocked: 'role.doctor' } });
  await clinic.show(<Screen />);
  // The role stands for both members, who are known only once the team has been read.
  await waitFor(() => expect(current.itemsFilter.blockedScope.memberIds).toHaveLength(2));
  // A role that nobody has yields no assignees. This must not be taken for "no filter", which
  // would show everyone's tasks.
  expect(current.itemsFilter.taskScope.hidden).toBe(true);
  const before = current.itemsFilter;
  await clinic.sync();
  // Compares identity: a new object with equal contents would fail.
  expect(current.itemsFilter).toBe(before);
});

it('stores a hidden calendar in the address, and hides it in links with other filters too', async () => {
  const add = (id: string, user_id: string) =>
    clinic.db
      .insertInto('user_external_calendars')
      .values({ id, user_id } as never)
      .execute();
  await Promise.all([add('work', 'user-rana'), add('home', 'user-rana'), add('other', 'user-samer')]);
  await clinic.show(<Screen />);
  // The group appears once the colleague's shared calendar has been read. The change below needs
  // the loaded calendars, because the address lists the shown ones: of `work` and `home`, hiding
  // `home` leaves `work`.
  await screen.findByText('تقاويم الزملاء');
  await act(async () => current.setVisibility({ ...current.visibility, hiddenOwnExternalCalendarIds: ['home'] }));
  expect(address$.peek().params).toEqual({ ownCalendar: 'work' });
  expect(current.itemsFilter.calendarScope).toEqual({ viewerUserId: 'user-rana', own: ['work'], members: null });

  // Opens the screen anew by a link that names only a doctor. The choice of calendars has to come
  // back although neither the link nor the remembered address state holds it, and the link's
  // doctor has to stay.
  clearRememberedUrlState();
  await clinic.close();
  // Assigned to the shared variable, so that afterEach closes this clinic and not the one closed
  // above.
  clinic = await openTestClinic();
  address$.set({ params: { doctor: SAMER } });
  await clinic.show(<Screen />);
  await waitFor(() => expect(address$.peek().params).toEqual({ doctor: SAMER, ownCalendar: 'work' }));
});
