/*
 * Runs the reminder hooks in a mounted component against the database of a test clinic, opened
 * anew for each test. `Reader` prints what the reading hooks return, collects their objects and
 * hands out the mutation, while stored rows are checked directly in the database.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import {
  type RemindersChange,
  useOrgRemindersEnabled,
  useRemindersPreferences,
  useUpdateRemindersPreferences,
} from './useRemindersPreferences';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Assigned whenever `Reader` renders, so a test has to call `show` before it saves.
 */
let save: (change: RemindersChange) => Promise<void>;
/**
 * A Set compares objects by identity, so its size counts different objects, not renders.
 */
const reads = new Set<object>();
beforeEach(async () => {
  reads.clear();
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

function Reader() {
  const preferences = useRemindersPreferences();
  const { enabled, isLoaded } = useOrgRemindersEnabled();
  save = useUpdateRemindersPreferences().mutateAsync;
  reads.add(preferences);
  return <p data-testid="read">{JSON.stringify([preferences.enabled, preferences.leadHours, enabled, isLoaded])}</p>;
}
const show = () =>
  clinic.show(
    <Suspense>
      <Reader />
    </Suspense>,
  );
/**
 * `enabled` is expected twice because both reading hooks must agree. The last value waits until
 * the row is loaded.
 */
const expectRead = (enabled: boolean, leadHours: number) =>
  waitFor(() =>
    expect(screen.getByTestId('read').textContent).toBe(JSON.stringify([enabled, leadHours, enabled, true])),
  );
const stored = () => clinic.db.selectFrom('organization_preferences').selectAll().execute();

// A missing row and null columns both give the defaults, but a stored 0 must stay 0 hours and not
// become 24.
it.each([
  [undefined, false, 24],
  [{ reminders_enabled: null, reminders_lead_hours: null }, false, 24],
  [{ reminders_enabled: 1, reminders_lead_hours: 0 }, true, 0],
  [{ reminders_enabled: 1, reminders_lead_hours: 48 }, true, 48],
])('reads %o as %s, %s hours ahead', async (row, enabled, leadHours) => {
  if (row) await clinic.insert('organization_preferences', { id: 'one', organization_id: 'clinic', ...row });
  await show();
  await expectRead(enabled, leadHours);
});

it('stores only the given preferences, all in the clinic’s one row', async () => {
  await show();
  await act(() => save({ leadHours: 48 }));
  // An array matches only at equal length, so this also proves that there is a single row.
  expect(await stored()).toMatchObject([
    { organization_id: 'clinic', reminders_lead_hours: 48, reminders_enabled: null },
  ]);
  await act(() => save({ enabled: true, preferredPhoneNumberId: 'phone' }));
  await act(() => save({ enabled: false }));
  expect(await stored()).toMatchObject([
    { reminders_enabled: 0, reminders_lead_hours: 48, preferred_reminders_message_phone_number_id: 'phone' },
  ]);
  await act(() => save({ preferredPhoneNumberId: null }));
  expect(await stored()).toMatchObject([
    { reminders_lead_hours: 48, preferred_reminders_message_phone_number_id: null },
  ]);
});

it('returns the same object while only other preferences change', async () => {
  await clinic.insert('organization_preferences', { id: 'one', organization_id: 'clinic', reminders_enabled: 1 });
  await show();
  await expectRead(true, 24);
  // This column is not among those the reminders query selects.
  await clinic.db.updateTable('organization_preferences').set({ primary_hex_color: '#112233' }).execute();
  await clinic.sync();
  expect(reads.size).toBe(1);
  // A change that does matter must still arrive; otherwise the single object above could just mean
  // that nothing is updated.
  await clinic.db.updateTable('organization_preferences').set({ reminders_lead_hours: 48 }).execute();
  await clinic.sync();
  await expectRead(true, 48);
});
