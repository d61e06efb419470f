/*
 * Checks the lines by which an exported file names its filters. The describers of patients,
 * services and doctors look names up, so they run against a test database that is filled once and
 * shared by the cases, which only read it. Those of days and currencies need no database.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  describeCurrency,
  describeDayRange,
  describeDoctors,
  describePatients,
  describeTreatmentTypes,
} from './accountFilterDescribers';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
  const organization_id = 'clinic';
  // Karim has no last name, so his line also shows that a missing one leaves no trace.
  await database.insert(
    'patient_profiles',
    { id: 'layan', first_name: 'ليان', last_name: 'درويش', organization_id },
    { id: 'karim', first_name: 'كريم', organization_id },
  );
  // Doctors are chosen by the ID of their association, "rana", while the name is found through its
  // `user_id`, "her".
  await database.insert('user_organization_associations', { id: 'rana', user_id: 'her', organization_id });
  await database.insert('user_profiles', { id: 'her', user_id: 'her', first_name: 'رنا' });
  await database.insert('treatment_types', { id: 'crown', name: 'تاج' });
});
afterAll(() => database.powersync.close());

// A null among the chosen IDs is skipped: with "karim" only he is named, and alone it counts as no
// filter.
it.each([
  [describePatients, ['karim', null], 'المرضى: كريم'],
  [describePatients, [null], null],
  // A file that is filtered by a deleted patient must not pass for the whole account.
  [describePatients, ['gone'], 'المرضى: '],
  [describeTreatmentTypes, ['crown'], 'الخدمات: تاج'],
  [describeDoctors, [null, 'rana'], 'الأطباء: رنا'],
])('names the chosen filters in the file: %o %j', async (describe, ids, line) => {
  expect(await describe(ids, database.db, 'clinic')).toBe(line);
});

const LOCALE = 'ar-SY-u-nu-latn';
/**
 * Months count from zero, so 2 is March.
 */
const day = new Date(2026, 2, 5);
it.each([
  [day, day, 'تاريخ الدفع: من 5 آذار 2026'],
  [null, day, 'تاريخ الدفع: حتى 5 آذار 2026'],
  [null, null, null],
])('names the chosen days in the file: %s to %s', (from, to, line) => {
  expect(describeDayRange('تاريخ الدفع', from, to, LOCALE)).toBe(line);
});

it('names a currency in words', () => {
  expect(describeCurrency('USD')).toBe('العملة: دولار أمريكي');
});
