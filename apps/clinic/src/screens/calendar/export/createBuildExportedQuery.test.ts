/*
 * Checks at the edges of a day which visits the export's query returns, using a test database and
 * an axis of one day. Visits may touch or cross midnight, and each expected list includes the
 * order of the rows.
 */
import { expect, it } from 'vitest';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { openTestDatabase } from '#test/openTestDatabase';
import { defaultFormValues } from '../filters/calendarFilters';
import { createBuildExportedQuery } from './createBuildExportedQuery';

/**
 * Local time in March 2027, as months count from 0; hour 0 of the 8th is the midnight that ends
 * the 7th.
 */
const at = (day: number, hour: number) => new Date(2027, 2, day, hour).toISOString();

it('exports a visit that ends at midnight with the day on which it was, and with no other', async () => {
  const clinic = await openTestDatabase();
  await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'here' });
  const visit = (id: string, starts_at: string, ends_at: string) => ({
    id,
    patient_profile_id: 'samer',
    starts_at,
    ends_at,
  });
  await clinic.insert(
    'patient_appointments',
    visit('late', at(7, 23), at(8, 0)),
    visit('over midnight', at(7, 23), at(8, 1)),
    visit('first', at(8, 0), at(8, 1)),
    visit('next day', at(9, 0), at(9, 1)),
  );
  const exportedOn = async (day: number) => {
    const days = contiguousDayAxis(new Date(2027, 2, day), 1);
    const rows = await createBuildExportedQuery(days, defaultFormValues, 'here')(clinic.db).execute();
    return rows.map(({ id }) => id);
  };
  // The visit that starts at midnight of the 8th is out, since the range ends a millisecond
  // before.
  expect(await exportedOn(7)).toEqual(['late', 'over midnight']);
  // The range starts at 00:00:00.001, so "late", which ended at 00:00, is out, while the visit
  // that lasts until 01:00 belongs to both days.
  expect(await exportedOn(8)).toEqual(['over midnight', 'first']);
  await clinic.powersync.close();
});
