/*
 * Tests the doctors of a day with real queries against a test clinic, and the lanes that follow
 * from them. `Reader` calls the hooks and leaves their results in variables of this module, which
 * `readFor` fills by showing it as a given user. Only Monday has working hours, so the weekend
 * days serve as days off.
 */
import { waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import { useDoctorLanes } from './useDoctorLanes';
import { useDoctorsOfDay } from './useDoctorsOfDay';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Without the flag, members' own hours aren't queried and lina would get the clinic's full day.
  isMemberSchedulesEnabled$.set(true);
  const hours = { day_of_week: 'monday', starts_at: '09:00:00', ends_at: '17:00:00' };
  await clinic.insert('organization_work_schedules', { ...hours, id: 'clinic', organization_id: 'clinic' });
  // Her own hours start at 13:00 and the clinic's end at 17:00, which leaves 13 to 17.
  await clinic.insert('member_work_schedules', {
    ...hours,
    id: 'lina',
    starts_at: '13:00:00',
    organization_association_id: 'of lina',
  });
  // Two doctors share a first name, which calls for full names. The disabled doctor and the
  // receptionist have no hours and no appointments, so neither may appear in the lists.
  const people = [
    { user_id: 'lina', first_name: 'لينا', last_name: 'حداد', roles: '["doctor"]' },
    { user_id: 'sami', first_name: 'سامي', last_name: 'عيد', roles: '["owner","doctor"]' },
    { user_id: 'sami too', first_name: 'سامي', last_name: 'نصر', roles: '["doctor"]' },
    { user_id: 'gone', first_name: 'هند', roles: '["doctor"]', disabled_at: '2026-01-01T00:00:00Z' },
    { user_id: 'reception', first_name: 'ريم', roles: '["receptionist"]' },
  ];
  for (const { roles, disabled_at = null, ...person } of people) {
    const id = `of ${person.user_id}`;
    await clinic.insert('user_profiles', { id, ...person });
    await clinic.insert('user_organization_associations', {
      id,
      user_id: person.user_id,
      organization_id: 'clinic',
      roles,
      disabled_at,
    });
  }
});
afterEach(async () => {
  await clinic.close();
  // The flag lives outside the clinic, so closing the clinic doesn't reset it.
  isMemberSchedulesEnabled$.set(false);
});

/**
 * Months count from 0, so 11 is December. The pages have no items, which leaves working hours as
 * the only reason to list anyone.
 */
const dayOf = (date: number) => ({ axis: contiguousDayAxis(new Date(2026, 11, date), 1), spans: [] });
const [saturday, sunday, monday] = [dayOf(26), dayOf(27), dayOf(28)];
let doctorsOn: ReturnType<typeof useDoctorsOfDay>;
let haveLanes: boolean[];
function Reader() {
  doctorsOn = useDoctorsOfDay(defaultFormValues);
  haveLanes = [
    useDoctorLanes({ page: saturday }, defaultFormValues).hasLanes,
    useDoctorLanes({ page: sunday }, defaultFormValues).hasLanes,
    useDoctorLanes({ page: sunday, neighbours: { next: sunday } }, defaultFormValues).hasLanes,
  ];
  return null;
}
/**
 * The hook returns null until its queries have loaded, so the result is read only after that.
 */
const readFor = async (userId: string) => {
  await clinic.show(
    <UserProvider value={{ userId } as UserContextValue}>
      <Reader />
    </UserProvider>,
  );
  await waitFor(() => expect(doctorsOn).not.toBeNull());
  return doctorsOn?.(monday, 0).map(({ shortName, works }) => [
    shortName,
    ...works.map(([start, end]) => `${start / 60}-${end / 60}`),
  ]);
};

it('lists the doctors with their hours, the viewer first, and gives namesakes their full names', async () => {
  expect(await readFor('lina')).toEqual([
    ['لينا', '13-17'],
    ['سامي نصر', '9-17'],
    ['سامي عيد', '9-17'],
  ]);
});

// The refusal must come before the component is shown, because the hook asks for the permission
// while it renders.
it("lists only the viewer for users who may not see colleagues' appointments", async () => {
  clinic.refused.add('non_own_appointments.read_basic');
  expect(await readFor('lina')).toEqual([['لينا', '13-17']]);
});

// Saturday has only days off beside it. Sunday has lanes because Monday, not yet read, has three
// doctors at work. In the last case the next page has been read and has no lanes, and that result
// counts instead of the working hours.
it('has lanes beside a day off before that day is read, so that its hours stay where they are', async () => {
  await readFor('lina');
  expect(haveLanes).toEqual([false, true, false]);
});
