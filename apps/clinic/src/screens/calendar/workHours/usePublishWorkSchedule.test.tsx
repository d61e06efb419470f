/*
 * Runs the publishing hook against a test clinic's database and follows what it writes to the
 * shared observables. `Publisher` hosts the hook and hands its setter to the tests, which switch
 * clinic and member through `show` and read the result with `monday`. Changes to the stored hours
 * have to arrive as well.
 */
import { act, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { workSchedule$, workScheduleMember$ } from './calendarHours';
import { usePublishWorkSchedule } from './usePublishWorkSchedule';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  const hours = (id: string, starts_at: string, ends_at: string) => ({ id, day_of_week: 'monday', starts_at, ends_at });
  // The second row belongs to another clinic and must not show up in this one.
  await clinic.insert(
    'organization_work_schedules',
    { ...hours('1', '09:00:00', '17:00:00'), organization_id: 'clinic' },
    { ...hours('2', '07:00:00', '08:00:00'), organization_id: 'other' },
  );
  await clinic.insert(
    'user_organization_associations',
    { id: 'lina here', organization_id: 'clinic', user_id: 'lina' },
    { id: 'sami here', organization_id: 'clinic', user_id: 'sami' },
  );
  // Only Lina gets hours of her own; Sami has none, for the fallback to the clinic's.
  await clinic.insert('member_work_schedules', {
    ...hours('3', '13:00:00', '20:00:00'),
    organization_association_id: 'lina here',
  });
});
afterEach(() => clinic.close());

type Shown = Parameters<typeof usePublishWorkSchedule>;
let show: (shown: Shown) => void;
let isReady: boolean;
/**
 * Monday's hours at each render that reported ready. A wait could miss a single wrong render in
 * between; this list keeps it.
 */
const hoursWhenReady: unknown[] = [];
function Publisher() {
  const [shown, setShown] = useState<Shown>(['clinic', null]);
  show = setShown;
  isReady = usePublishWorkSchedule(...shown).ready;
  if (isReady) hoursWhenReady.push(monday());
  return null;
}
/**
 * Index 1 is Monday. The minutes become hours, so 540 to 1020 reads "9-17"; a day without hours
 * gives undefined.
 */
const monday = () => workSchedule$.peek().byDay[1]?.map(({ start, end }) => `${start / 60}-${end / 60}`);

it("publishes the clinic's hours, or those of one member in it, and updates them", async () => {
  await clinic.show(<Publisher />);
  await waitFor(() => expect(monday()).toEqual(['9-17']));
  expect(isReady).toBe(true);
  expect(workScheduleMember$.peek()).toBeNull();

  act(() => show(['clinic', { id: 'lina here', userId: 'lina', name: 'لينا' }]));
  // Her 13 to 20 is cut to the clinic's 9 to 17, which leaves 13 to 17.
  await waitFor(() => expect(monday()).toEqual(['13-17']));
  expect(workScheduleMember$.peek()).toEqual({ userId: 'lina', name: 'لينا' });

  await clinic.db.updateTable('organization_work_schedules').set({ ends_at: '16:00:00' }).execute();
  await clinic.sync();
  // The clinic now closes at 16, which shortens the member's hours too.
  await waitFor(() => expect(monday()).toEqual(['13-16']));

  act(() => show(['clinic', { id: 'sami here', userId: 'sami', name: null }]));
  await waitFor(() => expect(monday()).toEqual(['9-16']));
  // Without own hours the clinic's are shown, so no member is named as their owner.
  expect(workScheduleMember$.peek()).toBeNull();

  act(() => show(['new clinic', null]));
  // Checked without waiting: the former clinic's hours have to be gone as soon as the switch is
  // rendered.
  expect(isReady).toBe(false);
  expect(workSchedule$.peek().hasSchedule).toBe(false);
  await waitFor(() => expect(isReady).toBe(true));
});

it('never reports a clinic as ready with outdated hours', async () => {
  await clinic.show(<Publisher />);
  // Visits the clinic while it has no hours, so that an empty result for it could linger. Its
  // hours are then inserted while another clinic is shown.
  act(() => show(['new clinic', null]));
  await waitFor(() => expect(isReady).toBe(true));
  act(() => show(['clinic', null]));
  await waitFor(() => expect(monday()).toEqual(['9-17']));
  const week = { day_of_week: 'monday', starts_at: '10:00:00', ends_at: '14:00:00' } as const;
  await clinic.insert('organization_work_schedules', { ...week, id: '4', organization_id: 'new clinic' });

  // Drops the entries so far, which rightly contain undefined from the first visit. From here on,
  // undefined would mean that the old, empty hours were reported as ready.
  hoursWhenReady.length = 0;
  act(() => show(['new clinic', null]));
  await waitFor(() => expect(monday()).toEqual(['10-14']));
  expect(hoursWhenReady).not.toContain(undefined);
});
