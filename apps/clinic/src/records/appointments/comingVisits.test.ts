/*
 * Runs the orphaned visits query on a real test database filled with both matching rows and rows
 * that each break one condition. The clock is the fixed `NOW`, passed as the lower bound, so the
 * result doesn't depend on the day of the run.
 */
import { afterAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildOrphanedVisitsQuery } from './comingVisits';

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());

const NOW = '2027-03-06T10:00:00.000Z';

it('counts the coming appointments of doctors who have left, and finds the next one of each', async () => {
  const member = { organization_id: 'clinic', disabled_at: NOW };
  await insert(
    'user_organization_associations',
    { ...member, id: 'samer', user_id: 'u-samer' },
    { ...member, id: 'lina', user_id: 'u-lina' },
    { ...member, id: 'rana', user_id: 'u-rana', disabled_at: null },
    { ...member, id: 'elsewhere', user_id: 'u-samer', organization_id: 'other' },
  );
  await insert('user_profiles', { id: 'p-samer', user_id: 'u-samer', first_name: 'سامر' });
  const visit = (id: string, doctorId: string, day: string, more = {}) =>
    insert('patient_appointments', {
      id,
      starts_at: `2027-03-${day}T09:00:00.000Z`,
      assigned_organization_member_id: doctorId,
      status: 'scheduled',
      ...more,
    });
  await visit('later', 'samer', '20');
  // Inserted after `later` but earlier in time, so the `id` has to come from the row with the
  // minimum. Its null status counts as scheduled, which makes samer's count 2.
  await visit('next', 'samer', '08', { status: null });
  await visit('over', 'samer', '05');
  await visit('cancelled', 'samer', '07', { status: 'cancelled' });
  await visit('hers', 'rana', '07');
  await visit('there', 'elsewhere', '07');
  await visit('only', 'lina', '09');

  // The rows come by their next visit: the 8th before the 9th.
  const found = await createBuildOrphanedVisitsQuery('clinic', NOW)(db).execute();
  expect(found).toMatchObject([
    { doctor_id: 'samer', first_name: 'سامر', count: 2, id: 'next', starts_at: '2027-03-08T09:00:00.000Z' },
    { doctor_id: 'lina', count: 1, id: 'only' },
  ]);
});
