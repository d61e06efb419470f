/*
 * Runs the namesake queries against a real test database, which each test gets anew. The tests
 * cover which spellings count as one name, which numbers come with a namesake, that the search
 * uses an index, and how a name is written with its number.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildNamesakesQuery } from './createBuildNamesakesQuery';
import { readNumberedName } from './readNumberedName';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
  // The test of the query plan needs the list indexes, so they are created before any rows are
  // added.
  await createListIndexes(database.powersync);
});
afterEach(() => database.powersync.close());

/**
 * All patients belong to one clinic unless `more` overrides it, because namesakes are only sought
 * within a clinic.
 */
const add = (id: string, first_name: string | null, last_name: string | null = null, more = {}) =>
  database.insert('patient_profiles', { id, first_name, last_name, organization_id: 'clinic', ...more });

// Vowel and doubling marks, the article, hamza, spaces, letter case and the split between first
// and last name don't keep namesakes apart. An additional name or different letters do.
it.each<[one: [string, string?], other: [string, string?], areAlike: boolean]>([
  [['محمد', 'الخطيب'], ['محمد', 'الخطيب'], true],
  [['محمّد', 'الخطيب'], ['محمد', 'خطيب'], true],
  [['أحمد علي'], ['احمد', 'علي'], true],
  [['فاطمة', 'عبدالله'], ['فاطمه', 'عبد الله'], true],
  [['Sara', 'Ali'], ['sara', 'ali'], true],
  [['محمد', 'الخطيب'], ['محمد علي', 'الخطيب'], false],
  [['هدى', 'منصور'], ['هادي', 'منصور'], false],
])('tells whether %s and %s are namesakes: %s', async (one, other, areAlike) => {
  await add('one', ...one);
  await add('other', ...other);
  // The id `gone` has no row, and asking for it must add nothing to the result.
  const found = await createBuildNamesakesQuery(['one', 'other', 'gone'])(database.db).execute();
  expect(found.map(({ id }) => id).sort()).toEqual(areAlike ? ['one', 'other'] : []);
});

it('returns the file number and first phone number of namesakes, within one clinic only', async () => {
  await add('one', 'محمد', 'الخطيب', { org_local_id: '25857' });
  await add('elsewhere', 'محمد', 'الخطيب', { organization_id: 'other' });
  const read = () => createBuildNamesakesQuery(['one'])(database.db).execute();
  // The only other patient of that name is in another clinic, so there is no namesake yet.
  expect(await read()).toEqual([]);
  await add('other', 'محمد', 'الخطيب');
  // The second number is inserted later but has the lower `order_key`, so it shows that the user's
  // order decides and not the order of insertion.
  await database.insert(
    'patient_phone_numbers',
    { id: 'a', patient_profile_id: 'one', value: '+963112233445', order_key: 'b' },
    { id: 'b', patient_profile_id: 'one', value: '+963944123456', order_key: 'a' },
  );
  expect(await read()).toEqual([{ id: 'one', org_local_id: '25857', phone_number: '+963944123456' }]);
});

it('finds namesakes with an index', async () => {
  const { sql, parameters } = createBuildNamesakesQuery(['one'])(database.db).compile();
  const plan = await database.powersync.getAll(`explain query plan ${sql}`, [...parameters]);
  // SQLite uses an index on expressions only where the query contains the same expressions. If the
  // SQL of the query and that of the index drift apart, the results stay right but this plan
  // changes.
  expect(JSON.stringify(plan)).toContain('USING INDEX patient_namesakes (<expr>=? AND <expr>=?)');
});

it('tells by the file number whom of two patients with one name something was about', async () => {
  const read = async (id: string) => {
    const name = await readNumberedName(database.db, id, new Intl.NumberFormat('ar-EG'));
    // Removes the invisible marks that isolate the number's text direction, so that the expected
    // texts stay readable.
    return name.replace(/[\u2068\u2069]/g, '');
  };
  await add('one', 'لمى', 'الزعبي', { org_local_id: '1143' });
  expect(await read('one')).toBe('لمى الزعبي');
  await add('other', 'لمى', 'الزعبي');
  // The second patient has neither a file number nor a phone number, so the name stands alone
  // although it is shared.
  expect([await read('one'), await read('other')]).toEqual(['لمى الزعبي (١١٤٣)', 'لمى الزعبي']);
});
