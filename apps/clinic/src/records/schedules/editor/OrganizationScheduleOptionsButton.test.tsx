/*
 * Checks when the button for schedule options is offered to a signed-in member, depending on the
 * abilities refused to them. Members' own hours are switched on for each test, and the clinic has
 * a second member besides the viewer.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { OrganizationScheduleOptionsButton } from './OrganizationScheduleOptionsButton';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  isMemberSchedulesEnabled$.set(true);
  await addMember(clinic.db, { id: 'm-samer', user_id: 'samer' });
  await addMember(clinic.db, { id: 'm-lina', user_id: 'lina' });
});
afterEach(async () => {
  await clinic.close();
  isMemberSchedulesEnabled$.set(false);
});

const CLINIC = 'organization_settings.edit';
const OWN = 'own_appointments.edit';
const OTHERS = 'non_own_appointments.edit';

// Both cases refuse the rights to the clinic's settings and to others' appointments, so they
// differ only in the right to one's own: that alone is enough for the button to be offered.
it.each([
  { refused: [CLINIC, OTHERS], isOffered: true },
  { refused: [CLINIC, OWN, OTHERS], isOffered: false },
])('without the rights $refused, it is offered: $isOffered', async ({ refused, isOffered }) => {
  // Abilities are refused before rendering, so the button's first drawing already sees them.
  for (const ability of refused) clinic.refused.add(ability);
  await clinic.show(
    <UserProvider value={{ userId: 'samer' } as UserContextValue}>
      <OrganizationScheduleOptionsButton isUnset={false} onPress={vi.fn()} />
    </UserProvider>,
  );
  await clinic.sync();
  expect(screen.queryByTestId('calendar-schedule') !== null).toBe(isOffered);
});
