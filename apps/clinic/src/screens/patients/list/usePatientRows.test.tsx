/*
 * Checks that the list filtered by today moves on to the next day's patients at midnight, while it
 * stays on the screen.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, it, vi } from 'vitest';
import { today$ } from '#/library/locale/deviceLocale';
import { openTestClinic } from '#test/openTestClinic';
import { usePatientRows } from './usePatientRows';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // Only `Date` is faked: real timers keep running, which `findByText` needs for its waiting.
  // Months count from 0, so this is the 22nd of December, a minute before midnight.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 22, 23, 59) });
  today$.set('2026-12-22');
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  vi.useRealTimers();
});

/**
 * Kept outside the component, so each render passes the same object.
 */
const FILTERS = { today: true };
const Names = () => (
  <p>
    {usePatientRows({ filters: FILTERS, searchTerm: '' })
      .rows.map(({ id }) => id)
      .join()}
  </p>
);

it('lists patients who come today, and after midnight those of the new day', async () => {
  for (const [id, day] of [
    ['layla', 22],
    ['omar', 23],
  ] as const) {
    await clinic.insert('patient_profiles', { id, organization_id: 'clinic', first_name: id });
    // Local 9 to 10 o'clock on the given day, stored as UTC text.
    const [starts_at, ends_at] = [9, 10].map((hour) => new Date(2026, 11, day, hour).toISOString());
    await clinic.insert('patient_appointments', {
      id,
      patient_profile_id: id,
      starts_at,
      ends_at,
      status: 'scheduled',
    });
  }
  await clinic.show(<Names />);
  await screen.findByText('layla');

  // The clock and `today$` move together; the change of `today$` is what renders the list anew.
  vi.setSystemTime(new Date(2026, 11, 23));
  act(() => today$.set('2026-12-23'));
  await screen.findByText('omar');
});
