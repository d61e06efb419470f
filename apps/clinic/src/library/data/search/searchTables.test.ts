/*
 * Runs the search code against a database that is opened and prepared anew for each test, so that
 * the SQL, the triggers and the full-text indexes are tried together. Rows go in through
 * `addPatient` or plain SQL, and come out through `find`, which shows matches in brackets, or
 * through the query builders. Some tests write to the storage tables directly to imitate the sync
 * engine, and others break an index on purpose to see that people can still save and find.
 */
import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { searchTermsOf } from '#/library/lists/paging/whereFound';
import { openTestDatabase } from '#test/openTestDatabase';
import { compoundSpellings } from './compoundSpellings';
import { configureFts } from './configureFts';
import { missingIndexes } from './indexMatches';
import { phoneSearchTerms } from './phoneSearchTerms';
import {
  getMatchingIdsQuery,
  getSearchResultsCount,
  getSearchTableQuery,
  searchTable,
  searchTableHighlight,
} from './searchTables';

let system: Awaited<ReturnType<typeof openTestDatabase>>;

// The indexes are prepared before rows are added, so that rows reach them through the triggers.
beforeEach(async () => {
  system = await openTestDatabase();
  await configureFts(system);
});
afterEach(() => system.powersync.close());

const addPatient = async (
  first_name: string,
  values: { last_name?: string; file?: string; phones?: string[] } = {},
) => {
  const { powersync } = system;
  const id = randomUUID();
  await powersync.execute(
    'INSERT INTO patient_profiles (id, first_name, last_name, org_local_id) VALUES (?, ?, ?, ?)',
    [id, first_name, values.last_name ?? null, values.file ?? null],
  );
  for (const phone of values.phones ?? []) {
    await powersync.execute('INSERT INTO patient_phone_numbers (id, patient_profile_id, value) VALUES (uuid(), ?, ?)', [
      id,
      phone,
    ]);
  }
  return id;
};

const show = (text = '') => text.replaceAll('\ue000', '[').replaceAll('\ue001', ']');
/**
 * One string per patient, without empty columns. It holds just the texts of those indexes that
 * found the term: '+963944' shows the phone number without the name beside it.
 */
const find = async (term: string) =>
  (await searchTableHighlight(system, term, 'patient_profiles')).map(({ highlights }) =>
    Object.values(highlights).map(show).filter(Boolean).join(' '),
  );

describe('a search', () => {
  beforeEach(async () => {
    await addPatient('محمّد', { last_name: 'الحُسيني' });
    await addPatient('أحمد-علي', { last_name: 'غرفة ١٢٣', file: '10471' });
    await addPatient('وائل', { last_name: 'مدرسة', phones: ['+963944123456', '+963112223344'] });
    await addPatient('ًّ', { last_name: 'ِ سارة' });
  });

  // A word index marks the whole word that a prefix began, as in [الحُسيني] for 'الحس', while the
  // trigram index marks the typed part alone, as in 1[047]1. '12' is too short for trigrams and is
  // compared with whole file numbers there, so 10471 is not found. Operators, quotes and column
  // names of FTS5 have to end in an empty list, not in a syntax error.
  it.each([
    ['محمد', ['[محمّد] الحُسيني']],
    ['محمد الحس', ['[محمّد] [الحُسيني]']],
    ['احمد', ['[أحمد]-علي غرفة ١٢٣']],
    ['احمد-علي', ['[أحمد]-[علي] غرفة ١٢٣']],
    ['12', ['أحمد-علي غرفة [١٢٣]']],
    ['۱۲', ['أحمد-علي غرفة [١٢٣]']],
    ['047', ['1[047]1']],
    ['وايل', ['[وائل] مدرسة']],
    ['مدرسه', ['وائل [مدرسة]']],
    ['ساره', ['ًّ ِ [سارة]']],
    ['+963944', ['+[963944123456]']],
    ['٩٦٣١١', ['+[963112223344]']],
    ['NOT', []],
    ['\0محمد', ['[محمّد] الحُسيني']],
    ['ّ', []],
    ['"(*', []],
    ['first_name:محمد', []],
  ])('for %j finds %j', async (term, found) => {
    expect(await find(term)).toEqual(found);
  });

  it('takes a number as it is dialled in the clinic’s country', async () => {
    // All become 963944123: the leading 0 gives way to the calling code, 00 is dropped, and so is
    // the zero kept behind the code in "(0)944". The last one is wrapped in invisible direction
    // marks, as copied numbers may be.
    for (const typed of ['0944 123', '00963944123', '+963 (944) 123', '+963 (0)944 123', '\u2066+963-944-123\u2069']) {
      expect(phoneSearchTerms(typed, 'SY')).toEqual([typed, '963944123']);
    }
    // Six digits without a leading zero may be complete or lack the country, so both readings are
    // searched. In the next list '1179' is too short for that, and '963944' begins with the
    // calling code already.
    expect(phoneSearchTerms('944 123', 'SY')).toEqual(['944 123', '944123', '963944123']);
    for (const other of ['الخطيب', '0', '1179', '963944', 'A-0944'])
      expect(phoneSearchTerms(other, 'SY')).toEqual([other]);
    expect(await find(phoneSearchTerms('٠٩٤٤', 'SY')[1] ?? '')).toHaveLength(1);
  });
});

// Only the last word may be unfinished, so 'خط محمد' finds nobody. '09' is dropped as barely
// begun, which leaves the name to find all three. '0933 123 456' has to be joined to 963933123456
// to match the stored number.
it.each([
  ['خطيب', ['file', 'phone', 'bare']],
  ['الخطيب', ['file', 'phone', 'bare']],
  ['خط محمد', []],
  ['محمد خطيب', ['file', 'phone', 'bare']],
  ['الخطيب محمد', ['file', 'phone', 'bare']],
  ['محمد الخطيب 25857', ['file']],
  ['٢٥٨٥٧ محمد', ['file']],
  ['محمد خطيب 0933', ['phone']],
  ['محمد 09', ['file', 'phone', 'bare']],
  ['محمد 0933 123 456', ['phone']],
  ['محمد 258 0944', ['file']],
  ['محمد 0955', []],
  ['سامر 0933', []],
])('searches for each word of %j in all texts of a patient, and finds %j', async (typed, expected) => {
  const ids = {
    file: await addPatient('محمّد', { last_name: 'الخطيب', file: '25857', phones: ['+963944555666'] }),
    phone: await addPatient('محمد', { last_name: 'الخطيب', file: '1', phones: ['+963112223344', '+963933123456'] }),
    bare: await addPatient('محمد', { last_name: 'خطيب' }),
  };
  const queries = searchTermsOf(typed, 'SY').map((term) => getMatchingIdsQuery(term, 'patient_profiles'));
  const found = await Promise.all(queries.map((query) => system.powersync.getAll<{ id: string }>(...query)));
  // The queries return ids in no order and may repeat them, so they are compared as a set. The
  // order of the expected names is that of `ids`.
  const isFound = new Set(found.flat().map(({ id }) => id));
  expect(Object.entries(ids).flatMap(([name, id]) => (isFound.has(id) ? name : []))).toEqual(expected);
});

// The typed spelling itself is not in the list. The second half may still be unfinished, as in
// 'عبدالر', and a word that merely starts like a compound, as 'عبدو', gives nothing.
it.each([
  ['عبدالله', ['عبد الله']],
  ['عَبدُ الله', ['عبدالله']],
  ['عبدالر', ['عبد الر']],
  ['عبدالله أبو علي', ['عبد الله ابو علي', 'عبدالله ابوعلي']],
  ['أبو-علي', ['ابوعلي']],
  ['نورالدي', ['نور الدي']],
  ['نور الدين', ['نورالدين']],
  ['إلياس نور الدين', ['إلياس نورالدين']],
  ['عبدو', []],
  ['خالد', []],
  ['0944', []],
])('%j is also written %j', (typed, others) => {
  expect(compoundSpellings(typed)).toEqual(others);
});

it('follows what is changed and deleted, here and by sync', async () => {
  const { powersync } = system;
  const id = await addPatient('ليان');
  await powersync.execute('UPDATE patient_profiles SET first_name = ? WHERE id = ?', ['لينا', id]);
  expect([await find('ليان'), await find('لينا')]).toEqual([[], ['[لينا]']]);

  // The engine writes a synced row by deleting it and inserting it anew.
  const [row] = await powersync.getAll<{ data: string }>('SELECT data FROM ps_data__patient_profiles');
  await powersync.execute('DELETE FROM ps_data__patient_profiles');
  // The same id returns with another spelling. The old word must be gone from the index and the
  // new one found, although no statement touched `patient_profiles` itself.
  await powersync.execute('INSERT INTO ps_data__patient_profiles (id, data) VALUES (?, ?)', [
    id,
    row?.data.replace('لينا', 'لِينَة'),
  ]);
  expect([await find('لينا'), await find('لينه')]).toEqual([[], ['[لِينَة]']]);
  await powersync.execute('DELETE FROM patient_profiles');
  expect(await find('لينه')).toEqual([]);
});

it('leaves alone what comes back from the server as it was saved', async () => {
  const { powersync } = system;
  // Quotes and a line break are escaped in JSON, so the comparison of the stored text with the
  // incoming one is tried on them, too.
  const id = await addPatient('أحمد "أبو\nعلي"');
  const read = () =>
    powersync.getAll<{ place: number; data: string }>('SELECT rowid AS place, data FROM ps_data__patient_profiles');
  const [saved] = await read();
  const comeBack = (row: object) =>
    powersync.execute('REPLACE INTO ps_data__patient_profiles (id, data) VALUES (?, ?)', [id, JSON.stringify(row)]);
  const { first_name } = JSON.parse(saved?.data ?? '');
  // The saved row holds nulls for the last name and file number, which the server leaves out. An
  // equal `place` shows that the row was not replaced, since a new one would get another rowid.
  await comeBack({ first_name });
  expect(await read()).toEqual([saved]);
  await comeBack({ first_name, note: 'من جهاز آخر' });
  expect(await read()).toMatchObject([{ data: expect.stringContaining('من جهاز آخر') }]);
});

it('counts a patient once who is found by name and by phone', async () => {
  const id = await addPatient('963', { phones: ['+963944123456', '+963944999999'] });
  expect(await getSearchResultsCount(system, '963', 'patient_profiles')).toBe(1);
  // `searchTable` may return the id once for each index, as its UNION merges only rows of equal
  // rank.
  expect(new Set((await searchTable(system, '963', 'patient_profiles')).map((row) => row.id))).toEqual(new Set([id]));
});

it('fills an index again whose trigger went missing, and leaves the others alone', async () => {
  const { powersync } = system;
  await powersync.execute('DROP TRIGGER fts_insert_trigger_patient_profiles');
  await addPatient('نور');
  expect(await find('نور')).toEqual([]);
  // Two runs at once must not disturb each other or add the row twice.
  await Promise.all([configureFts(system), configureFts(system)]);
  expect(await find('نور')).toEqual(['[نور]']);
  // FTS5 makes this statement fail when the index is inconsistent.
  await powersync.execute("INSERT INTO fts_patient_profiles(fts_patient_profiles) VALUES ('integrity-check')");
});

it('is prepared for the next user, too, when a sign-out has cut that short for the last one', async () => {
  const { powersync } = system;
  // In browsers, a closed database never answers.
  const closed = { schema: powersync.schema, get: () => new Promise(() => {}) } as unknown as typeof powersync;
  // This run never settles, so it is not awaited. If the next one waited for it, the test would
  // time out.
  void configureFts({ powersync: closed });
  await expect(configureFts(system)).resolves.toBeUndefined();
});

// 'مخبر تاج' is found although its words stand in different columns. In 'مخ تاج' the unfinished
// word is not the last, so it has to match a whole word and doesn't.
it.each([
  ['زيركون', true],
  ['الزيركو', true],
  ['المخبر', true],
  ['مخبر تاج', true],
  ['مخ تاج', false],
  ['ال', true],
  ['البريد', false],
])('in a sentence, %j with its article or without is found: %s', async (term, isFound) => {
  await system.insert('todos', { id: 'crown', description: 'متابعة تاج الزيركون', notes: 'رقم مخبر النور' });
  expect(await searchTable(system, term, 'todos')).toHaveLength(isFound ? 1 : 0);
});

describe('without an index that can’t be made or read', () => {
  // Otherwise SQLite refuses to damage its own tables.
  beforeEach(() => (system.powersync.database as unknown as { sqlite: Database }).sqlite.unsafeMode());
  // The set belongs to the module and outlives the database. A name left in it would send later
  // tests to the slow scan, which marks nothing.
  afterEach(() => missingIndexes.clear());

  const failures = {
    'this SQLite has no full-text search': async () => {
      const { powersync } = system;
      await powersync.execute('PRAGMA writable_schema = ON');
      // No module has the changed name, so the tables can't be opened. RESET then makes SQLite
      // read the schema again.
      await powersync.execute("UPDATE sqlite_master SET sql = replace(sql, 'USING fts5', 'USING fts9')");
      await powersync.execute('PRAGMA writable_schema = RESET');
    },
    'something is in its way': async () => {
      const { powersync } = system;
      await powersync.execute('DROP TABLE fts_patient_profiles');
      // FTS5 needs this name for a table of its own, so the index can't be created again.
      await powersync.execute('CREATE TABLE fts_patient_profiles_data (id)');
    },
  };

  it.each(Object.entries(failures))('people save and find, as when %s', async (_, fail) => {
    const old = await addPatient('ليان', { last_name: 'الحُسيني', phones: ['+963944123456'] });
    await fail();
    await configureFts(system);
    // The percent sign is a wildcard of LIKE, which the scan has to escape.
    const added = await addPatient('لِينا', { last_name: '100%' });
    // Found without brackets, because a scan can't tell where the match is.
    expect(await find('ليان الحسيني')).toEqual(['ليان الحُسيني']);
    expect(await find('١٠٠')).toEqual(['لِينا 100%']);
    const idsOf = async (query: [string, unknown[]]) =>
      (await system.powersync.getAll<{ id: string }>(...query)).map(({ id }) => id);
    expect(await idsOf(getMatchingIdsQuery('963944', 'patient_profiles'))).toEqual([old]);
    expect(await idsOf(getSearchTableQuery('لينا', 'patient_profiles'))).toEqual([added]);
    expect(await getSearchResultsCount(system, 'ل', 'patient_profiles')).toBe(2);
  });

  it('builds a damaged one anew', async () => {
    await addPatient('ليان');
    await system.powersync.execute('DELETE FROM fts_patient_profiles_data');
    // A damaged index raises an error instead of finding nothing, until `configureFts` has run
    // again.
    await expect(find('ليان')).rejects.toThrow();
    await configureFts(system);
    expect(await find('ليان')).toEqual(['[ليان]']);
  });
});
