/*
 * Shows the hook's value as text for several clinics and checks where it comes from: past visits,
 * the number of doctors if there are too few, or one doctor if reading fails. Each test uses a
 * clinic's id that suits its case, with members and visits put into the test database directly.
 */
import { act, screen } from '@testing-library/react';
import { startOfDay, subDays } from 'date-fns';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { useCrowd } from './useCrowd';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  const members = ['rana', 'samer'].map((id) => ({ id, organization_id: 'clinic', roles: '["doctor"]' }));
  await clinic.db
    .insertInto('user_organization_associations')
    .values([...members, { id: 'stranger', organization_id: 'other', roles: '["doctor"]' }] as never)
    .execute();
});
afterEach(() => clinic.close());

/** Books one visit for each doctor, all at the same time, on each of the last days. */
const book = async (doctorIds: string[], more = {}) => {
  // Four past days are enough for `crowdOf`, which needs three with visits.
  const visits = [1, 2, 3, 4].flatMap((days) =>
    doctorIds.map((doctorId) => {
      // 36e5 milliseconds are one hour, so each visit lasts from one to two o'clock, well within
      // its day.
      const moment = subDays(startOfDay(new Date()), days).getTime() + 36e5;
      const [starts_at, ends_at] = [moment, moment + 36e5].map((at) => new Date(at).toISOString());
      return { id: `${doctorId} ${days}`, assigned_organization_member_id: doctorId, starts_at, ends_at, ...more };
    }),
  );
  await clinic.db
    .insertInto('patient_appointments')
    .values(visits as never)
    .execute();
};

/**
 * Until the first value is known the paragraph is empty, so the tests wait for the text.
 */
const Crowd = ({ of }: { of: string }) => <p>{JSON.stringify(useCrowd(of))}</p>;

it('measures each clinic’s crowd in the last days, and keeps the number while the calendar is open', async () => {
  await clinic.show(<Crowd of="clinic" />);
  // Without visits, its doctors are counted.
  await screen.findByText('{"atOnce":2,"doctors":2}');
  // Both visits are at the same time but in different clinics. If they weren't told apart, the
  // other clinic would show 2 at once.
  await book(['rana', 'stranger']);
  await clinic.show(<Crowd of="other" />);
  await screen.findByText('{"atOnce":1,"doctors":1}');
  // Measured again, this clinic would now have 1 at once, but the calendar already open keeps its
  // number.
  expect(screen.getByText('{"atOnce":2,"doctors":2}')).toBeTruthy();
});

it('measures the crowd again once the visits have arrived on a new device', async () => {
  clinic.changeStatus({ isFirstSyncCompleted: false });
  await clinic.show(<Crowd of="joined" />);
  // This clinic has no members yet, and the count of doctors is never taken below 1.
  await screen.findByText('{"atOnce":1,"doctors":1}');
  const members = ['lina', 'omar'].map((id) => ({ id, organization_id: 'joined', roles: '["doctor"]' }));
  await clinic.db
    .insertInto('user_organization_associations')
    .values(members as never)
    .execute();
  await book(['lina', 'omar']);
  // Nothing has been remembered for this clinic, so the end of the first sync makes the hook read
  // again and replace the number on screen.
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await screen.findByText('{"atOnce":2,"doctors":2}');
});

it('assumes one doctor where the last days cannot be read, so that the calendar opens', async () => {
  // Without the view the query for visits fails, and the hook falls back to its fixed value.
  await clinic.db.schema.dropView('patient_appointments').execute();
  await clinic.show(<Crowd of="unknown" />);
  await screen.findByText('{"atOnce":1,"doctors":1}');
});
