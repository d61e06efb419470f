/*
 * Tests the search for duplicates on a real test database, new for each test. Patients are stored
 * by the same function that the import uses, so stored and searched values go through the real
 * normalisation. The cases cover whole files imported twice, single contacts judged against one
 * stored patient, repetitions within a list, and the query plan.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { openTestDatabase } from '#test/openTestDatabase';
import { parseCsvStringContent } from './contactFiles/parseCsvStringContent';
import { parseVcfStringContent } from './contactFiles/parseVcfStringContent';
import { createBuildKnownPatientsQuery, findDuplicates } from './findDuplicates';
import type { ContactBatch, ImportedContact } from './ImportedContact';
import { readXlsxBatch } from './spreadsheet/readXlsxBatch';
import { submitImportedPatients } from './submitImportedPatients';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
  // The query plan in the last test depends on which indexes exist.
  await createListIndexes(database.powersync);
});
afterEach(() => database.powersync.close());

const CLINIC = { organizationId: 'clinic', defaultCountry: 'SY' };
type Data = ImportedContact['data'];
/**
 * The ids are the positions in the list, so '0' is the first contact.
 */
const toContacts = (contacts: readonly Data[]) => contacts.map((data, index) => ({ id: `${index}`, data }));
const store = (contacts: readonly ImportedContact[]) =>
  submitImportedPatients(database.db, contacts, { ...CLINIC, label: 'استيراد', onProgress: () => {} });
const find = (...contacts: Data[]) => findDuplicates(database.db, toContacts(contacts), CLINIC);

const read = (file: string) => readFileSync(`${import.meta.dirname}/${file}`);
// Each entry is a function that can read its file a second time, as the test needs two separate
// batches.
it.each<[string, () => Promise<ContactBatch>]>([
  ['clinicList.xlsx', () => readXlsxBatch(read('spreadsheet/fixtures/clinicList.xlsx'))],
  ['exportedPatients.xlsx', () => readXlsxBatch(read('spreadsheet/fixtures/exportedPatients.xlsx'))],
  ['android.vcf', () => parseVcfStringContent(read('contactFiles/fixtures/android.vcf').toString())],
  ['iphone.vcf', () => parseVcfStringContent(read('contactFiles/fixtures/iphone.vcf').toString())],
  ['google.csv', () => parseCsvStringContent(read('contactFiles/fixtures/google.csv').toString())],
])('knows everybody in %s when it is imported again', async (_, readFile) => {
  const first = await readFile();
  // The database is still empty, so this also proves that nobody within the file counts as
  // repeated.
  expect((await findDuplicates(database.db, first.contacts, CLINIC)).size).toBe(0);
  await store(first.contacts);
  // The result is keyed by the ids of the contacts that were searched, so it is looked up with
  // those of this second reading.
  const { contacts } = await readFile();
  const found = await findDuplicates(database.db, contacts, CLINIC);
  expect(contacts.map(({ id }) => found.get(id)?.kind)).toEqual(contacts.map(() => 'patient'));
});

const SAMER = {
  firstName: 'سامر',
  lastName: 'الخطيب',
  tel: ['0933123456'],
  orgLocalId: '12',
  dateOfBirth: '1990-03-05',
};
// A shared number counts only together with the name, which keeps the relative out. A contact with
// a number of its own isn't matched by name alone, which keeps the namesake out. Without any
// number the name is enough, unless a known detail differs: 1960-01-01 against 1990-03-05 rules
// the patient out, while a missing birth date rules out nobody. The same file number finds a
// patient under any name, but the kind then depends on whether the names agree.
it.each<[what: string, stored: Data, contact: Data, kind: string | undefined]>([
  [
    'the name in one part, and one of several numbers',
    SAMER,
    { firstName: 'سامر خطيب', tel: ['011 2223344', '+963933123456'] },
    'patient',
  ],
  ['a relative with the same telephone', SAMER, { firstName: 'هدى', lastName: 'الخطيب', tel: SAMER.tel }, undefined],
  ['a namesake with another number', SAMER, { ...SAMER, orgLocalId: '', tel: ['0944765432'] }, undefined],
  ['a new number and the same file', SAMER, { ...SAMER, orgLocalId: ' ١٢', tel: ['0944765432'] }, 'patient'],
  ['another name and the same file', SAMER, { firstName: 'هدى', orgLocalId: '12' }, 'fileNumber'],
  ['nothing but the name', SAMER, { firstName: 'سامر', lastName: 'الخطيب' }, 'patient'],
  [
    'nothing but the name, and another birth date',
    SAMER,
    { firstName: 'سامر الخطيب', dateOfBirth: '1960-01-01' },
    undefined,
  ],
  ['a number without a name', { tel: SAMER.tel }, { tel: SAMER.tel }, 'patient'],
])('judges a contact with %s', async (_, stored, contact, kind) => {
  await store(toContacts([stored]));
  expect((await find(contact)).get('0')?.kind).toBe(kind);
});

it('names who is there, also in the archive, but nobody of another clinic', async () => {
  await store(toContacts([SAMER]));
  await database.db.updateTable('patient_profiles').set({ archived_at: '2026-01-01T00:00:00.000Z' }).execute();
  // The patient is found by the phone number and by the file number, yet there is one entry, since
  // the map is keyed by the contact's id.
  expect([...(await find(SAMER))]).toEqual([['0', { kind: 'patient', name: 'سامر الخطيب', isArchived: true }]]);
  await database.db.updateTable('patient_profiles').set({ organization_id: 'other' }).execute();
  expect((await find(SAMER)).size).toBe(0);
});

it('finds those who stand in the list twice, but keeps families and namesakes apart', async () => {
  const huda = { ...SAMER, firstName: 'هدى' };
  const father = { firstName: 'محمد الخطيب', dateOfBirth: '1950-01-01' };
  const son = { firstName: 'محمد الخطيب', dateOfBirth: '1999-01-01' };
  // The third contact repeats the first by name and number, though its file number is missing.
  // Huda shares number and file number with the first, but every sign begins with the name. Father
  // and son have no numbers, so their birth dates tell them apart; only the second son is a
  // repetition. The first of each pair stays unmarked.
  const found = await find(SAMER, huda, { ...SAMER, orgLocalId: '' }, father, son, son);
  expect([...found]).toEqual(['2', '5'].map((id) => [id, { kind: 'repeated' }]));
});

it('goes through no table, however many patients there are', async () => {
  const people = [{ sound: 'سامرخطيب', numbers: ['+963933123456'], fileNumber: '12', dateOfBirth: null }];
  const { sql, parameters } = createBuildKnownPatientsQuery(people, 'clinic')(database.db);
  // Only the plan is asked for, so no patients need to be stored.
  const plan = await database.powersync.getAll<{ detail: string }>(`explain query plan ${sql}`, [...parameters]);
  // SQLite reports SCAN for a step that goes through all rows and SEARCH for one that looks them
  // up. The given people and their numbers may be scanned, as they are just the contacts of one
  // query; any other scan would grow with the number of patients.
  const scans = plan.filter(({ detail }) => /^SCAN (?!given|json_each|number)/.test(detail));
  expect(scans).toEqual([]);
});
