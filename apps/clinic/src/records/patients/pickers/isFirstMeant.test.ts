/*
 * Searches a test database for each typed text and checks whether the first patient found is the
 * only one who can be meant. The real search supplies the patients, so its exact marks and order
 * are tested along with the decision.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { searchTermsOf, whereFound } from '#/library/lists/paging/whereFound';
import { openTestDatabase } from '#test/openTestDatabase';
import { isFirstMeant } from './isFirstMeant';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
// The cases only read, so they share one database.
beforeAll(async () => {
  database = await openTestDatabase();
  await configureFts(database);
  // Each key serves as both id and file number, so the expected values below can be read as
  // either.
  const patients = {
    1143: 'لمى الزعبي',
    1044: 'لمى زعبي',
    11430: 'لمى حداد',
    5: 'الياس خوري',
    6: 'ياسر عيد',
    7: 'سامر',
    8: 'سامر الحلبي',
    9: 'رنا عبد الله',
    10: 'نور عبدالله',
    11: 'هبة الزين',
  };
  for (const [id, name] of Object.entries(patients)) {
    const [first_name = '', ...rest] = name.split(' ');
    await database.insert('patient_profiles', { id, org_local_id: id, first_name, last_name: rest.join(' ') || null });
  }
  // Two patients share the first phone number, so it can't mean one of them; the second belongs to
  // one alone.
  const family = ['9', '10'].map((id) => ({ id, patient_profile_id: id, value: '+963944123456' }));
  const alone = { id: '5', patient_profile_id: '5', value: '+963933222333' };
  await database.insert('patient_phone_numbers', ...family, alone);
});
afterAll(() => database.powersync.close());

// "سامر" is one patient's whole name but also begins another's, so it gives null, while "سامر
// الحلبي" means only 8. Likewise, the names of 1143 and 1044 differ just by the article, and only
// the file number tells them apart.
it.each([
  ['لمى الزعبي', null],
  ['لمى الزعب', null],
  ['لمى', null],
  ['لمى ح', '11430'],
  ['1143', '1143'],
  ['لمى 1044', '1044'],
  ['0944123456', null],
  ['0933222333', '5'],
  ['الياس', '5'],
  ['ياس', null],
  ['سامر', null],
  ['سامر الحلبي', '8'],
  ['عبدالله', null],
  ['زين', '11'],
  ['', null],
])('takes for "%s" only who alone can be meant: %s', async (typed, expected) => {
  const patients = database.db.selectFrom('patient_profiles').selectAll().orderBy('id');
  const found = await whereFound(patients, 'patient_profiles', searchTermsOf(typed, 'SY')).execute();
  expect(isFirstMeant(typed, found) ? found[0]?.id : null).toBe(expected);
});
