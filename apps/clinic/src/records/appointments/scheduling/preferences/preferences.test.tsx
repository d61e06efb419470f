/*
 * Checks the preference hooks against a test database, from saving to the live value. A small
 * component publishes what the hooks return in a shared object, and the test saves through it,
 * syncs the clinic and waits for the new values.
 */
import { act, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import type { DayPeriod } from '../schedulingConfig';
import {
  useDoctorDayPeriodPref,
  usePatientDayPeriodPref,
  useUpdateDoctorDayPeriod,
  useUpdatePatientDayPeriod,
} from './dayPeriodPreferences';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // Faking just `Date` fixes the saved timestamps while real timers go on, which `waitFor` needs
  // for polling.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T10:00:00Z') });
  clinic = await openTestClinic();
  // The patient's row must exist first, as saving a patient's preference updates a row and inserts
  // none. The doctor's row is left to the first save.
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'rana' } as never)
    .execute();
});
afterEach(async () => {
  await clinic.close();
  vi.useRealTimers();
});

type Shown = { periods: (DayPeriod | null)[]; store: (value: DayPeriod | null) => Promise<unknown> };
const shown = {} as Shown;
const Preferences = () => {
  const { mutateAsync: storePatient } = useUpdatePatientDayPeriod();
  const { mutateAsync: storeDoctor } = useUpdateDoctorDayPeriod();
  shown.periods = [usePatientDayPeriodPref('rana'), useDoctorDayPeriodPref('lina'), usePatientDayPeriodPref(null)];
  shown.store = (value) =>
    Promise.all([storePatient({ patientId: 'rana', value }), storeDoctor({ memberId: 'lina', value })]);
  return null;
};

it('keeps one preference for each patient and doctor', async () => {
  await clinic.show(<Preferences />);
  expect(shown.periods).toEqual([null, null, null]);
  await act(() => shown.store('morning'));
  // An hour passes between the saves, so that `updated_at` can be told from `created_at`.
  vi.setSystemTime(new Date('2026-12-22T11:00:00Z'));
  await act(() => shown.store('evening'));
  await clinic.sync();
  await waitFor(() => expect(shown.periods).toEqual(['evening', 'evening', null]));
  // A single row shows that the second save changed the row of the first.
  expect(await clinic.db.selectFrom('member_scheduling_preferences').selectAll().execute()).toMatchObject([
    {
      organization_id: 'clinic',
      member_id: 'lina',
      created_at: '2026-12-22T10:00:00.000Z',
      updated_at: '2026-12-22T11:00:00.000Z',
    },
  ]);
  await act(() => shown.store(null));
  await clinic.sync();
  await waitFor(() => expect(shown.periods).toEqual([null, null, null]));
});
