/*
 * Checks the patient's name as files show it, from the database row to the finished text. One test
 * covers a namesake with a file number, one with only a phone number, and a patient whose name
 * nobody shares.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { readPatientName } from '../filters/patientNamesQueries';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

it('adds what tells patients of one name apart, until one of them is called otherwise', async () => {
  const here = { organization_id: 'clinic', last_name: 'الخطيب' };
  // An empty `org_local_id` counts as no file number, so the phone number takes its place. The two
  // first names differ only in a doubling mark and still match.
  await database.insert(
    'patient_profiles',
    { ...here, id: 'numbered', first_name: 'محمد', org_local_id: '2024/17-B' },
    { ...here, id: 'unnumbered', first_name: 'محمّد', org_local_id: '' },
    { ...here, id: 'single', first_name: 'هدى', org_local_id: '7' },
  );
  await database.insert('patient_phone_numbers', { id: 'a', patient_profile_id: 'unnumbered', value: '+963944123456' });
  const namesInFile = () =>
    Promise.all(['numbered', 'unnumbered', 'single'].map((id) => readPatientName(id)(database.db, 'clinic')));
  // The marks around each number keep its characters in order within the Arabic text. The single
  // patient's file number 7 is left out, since the name is enough.
  expect(await namesInFile()).toEqual([
    'محمد الخطيب \u20682024/17-B\u2069',
    'محمّد الخطيب \u2068+963944123456\u2069',
    'هدى الخطيب',
  ]);
  // Renaming one patient also removes the number from the other, because namesakes are looked up
  // at each reading and not stored.
  await database.db.updateTable('patient_profiles').set({ first_name: 'أحمد' }).where('id', '=', 'numbered').execute();
  expect(await namesInFile()).toEqual(['أحمد الخطيب', 'محمّد الخطيب', 'هدى الخطيب']);
});
