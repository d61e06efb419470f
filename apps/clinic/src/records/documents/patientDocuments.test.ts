/*
 * Runs the writes and the list query of patient documents against a test database, so the SQL, the
 * transactions and the row decoding are exercised together. Documents go in through `add`, which
 * fills in one organization, session and default patient. Results come back through `list` and
 * `idsOf`, or straight from the tables where a test checks columns or the `files` rows. Timestamps
 * are fixed with `at`, because the order of the list depends on them.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildPatientDocumentsQuery } from './createBuildPatientDocumentsQuery';
import { decodeDocumentRow } from './decodeDocumentRow';
import { deletePatientDocuments } from './deletePatientDocuments';
import { insertPatientDocuments, type PreparedUpload } from './insertPatientDocuments';
import { DOCUMENT_GONE_ERROR, renamePatientDocument } from './renamePatientDocument';

/**
 * Takes a single digit, 0 to 9: the template already supplies the leading zero of the seconds.
 */
const at = (second: number) => `2026-03-01T08:00:0${second}.000Z`;
const photo = (id: string, more: Partial<PreparedUpload> = {}): PreparedUpload => ({
  id,
  fileId: `file-${id}`,
  name: `${id}.jpg`,
  mimeType: 'image/jpeg',
  size: 4000,
  createdAt: at(1),
  ...more,
});

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
// The tests reuse ids such as `jaw`, so each one opens its own database and closes it afterwards.
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
});
afterEach(() => powersync.close());

const add = (files: PreparedUpload[], treatmentId: string | null = null, patientId = 'rana') =>
  insertPatientDocuments(db, { files, organizationId: 'clinic', patientId, treatmentId, sessionId: 'tablet' });
/**
 * Runs the query and then `decodeDocumentRow`, so the tests see documents in the shape after
 * decoding, with the teeth as an array.
 */
const list = async (treatmentId?: string) =>
  (await createBuildPatientDocumentsQuery('rana', treatmentId)(db).execute()).map(decodeDocumentRow);
const idsOf = async (treatmentId?: string) => (await list(treatmentId)).map(({ id }) => id);
/**
 * Reads the table directly, because a file whose document was deleted no longer shows in the list.
 * Sorting by id keeps the comparisons stable.
 */
const fileIds = async () => (await db.selectFrom('files').select('id').orderBy('id').execute()).map(({ id }) => id);

it('inserts a document together with the file that is to be uploaded', async () => {
  await add([
    photo('jaw', { thumbnail_base64: 'AAAA', thumbnail_generation_status: 'succeeded', taken_at: at(0) }),
    photo('letter', { name: 'letter.pdf', mimeType: 'application/pdf' }),
  ]);
  const stored = await db.selectFrom('patient_documents').selectAll().orderBy('id').execute();
  // These values must be equal in both tables: the document rows and the file row below are
  // matched against the same object.
  const shared = { created_at: at(1), updated_at: at(1), upload_initiated_by_session_id: 'tablet', size_bytes: 4000 };
  expect(stored).toMatchObject([
    { ...shared, name: 'jaw.jpg', file_id: 'file-jaw', thumbnail_base64: 'AAAA', taken_at: at(0) },
    { ...shared, mime_type: 'application/pdf', thumbnail_generation_status: 'queued', thumbnail_base64: null },
  ]);
  expect(await db.selectFrom('files').selectAll().orderBy('id').executeTakeFirst()).toMatchObject({
    ...shared,
    id: 'file-jaw',
    organization_id: 'clinic',
    collection: 'patient_document',
    storage_path: 'clinic/patient_document/file-jaw',
    upload_status: 'queued',
  });
});

it('inserts no file when its document cannot be inserted', async () => {
  // The file ids differ, so it is the repeated document id that makes the insert fail.
  const twice = [photo('jaw'), photo('jaw', { fileId: 'other' })];
  await expect(add(twice)).rejects.toThrow();
  // Not even the first of the two may remain: documents and files are written together or not at
  // all.
  expect([await idsOf(), await fileIds()]).toEqual([[], []]);
});

it('lists documents that are not uploaded first, then the others by their latest change', async () => {
  await add(['sent', 'renamed', 'failed', 'sending', 'waiting'].map((id) => photo(id)));
  // `waiting` is left out on purpose and keeps the status that the insert gave it.
  const states = { sent: 'succeeded', renamed: 'succeeded', failed: 'failed', sending: 'processing' } as const;
  for (const [id, upload_status] of Object.entries(states)) {
    await db.updateTable('patient_documents').set({ upload_status }).where('id', '=', id).execute();
  }
  // Renaming writes the current time to `updated_at`, while `sent` keeps `at(1)`. That difference
  // puts `renamed` ahead of `sent`, although both are uploaded.
  await renamePatientDocument(db, { documentId: 'renamed', name: 'الفك.jpg' });
  expect(await idsOf()).toEqual(['waiting', 'sending', 'failed', 'renamed', 'sent']);
});

it('reads documents with their treatment and its teeth, but without thumbnails', async () => {
  await db
    .insertInto('patient_profiles')
    .values({ id: 'rana', organization_id: 'clinic' } as never)
    .execute();
  await db
    .insertInto('treatment_types')
    .values({ id: 'root', name: 'Root canal' } as never)
    .execute();
  await db
    .insertInto('treatments')
    .values([
      { id: 'canal', patient_profile_id: 'rana', treatment_type_id: 'root', assigned_organization_member_id: 'huda' },
    ] as never)
    .execute();
  // The organization's own name for the treatment type has to win over the general name `Root
  // canal`.
  await db
    .insertInto('treatment_type_organization_customizations')
    .values({ id: 'own', treatment_type_id: 'root', organization_id: 'clinic', name: 'سحب عصب' } as never)
    .execute();
  // Two teeth for one treatment must end up in one array and not produce the document twice, which
  // would also push `card` out of second place below.
  await db
    .insertInto('treatment_tooth_associations')
    .values(['Tooth11', 'Tooth12'].map((tooth_id) => ({ id: tooth_id, treatment_id: 'canal', tooth_id })) as never)
    .execute();
  await add([photo('jaw', { thumbnail_base64: 'AAAA' })], 'canal');
  // Created one second before `jaw`, and therefore listed after it.
  await add([photo('card', { createdAt: at(0) })]);

  const [jaw, card] = await list();
  expect(jaw).toMatchObject({
    id: 'jaw',
    treatment_name: 'سحب عصب',
    treatment_assigned_member_id: 'huda',
    treatment_tooth_ids: ['Tooth11', 'Tooth12'],
  });
  // The insert did store a thumbnail, so its absence here is due to the query and not to missing
  // data.
  expect(jaw).not.toHaveProperty('thumbnail_base64');
  expect(card).toMatchObject({
    id: 'card',
    treatment_name: null,
    treatment_assigned_member_id: null,
    treatment_tooth_ids: [],
  });
});

it('lists the documents of one patient, or of one treatment', async () => {
  // This test adds no row for the treatment `canal`, so a document must be listed even when its
  // treatment can't be found.
  await add([photo('jaw')], 'canal');
  await add([photo('card', { createdAt: at(0) })]);
  await add([photo('stranger')], null, 'omar');
  expect(await idsOf()).toEqual(['jaw', 'card']);
  expect(await idsOf('canal')).toEqual(['jaw']);
});

it('deletes documents, and of their files those that are named', async () => {
  await add([photo('a'), photo('b'), photo('c')]);
  // `b` goes without its file being named, so `file-b` has to survive.
  await deletePatientDocuments(db, { documentIds: ['a', 'b'], fileIds: ['file-a'] });
  expect([await idsOf(), await fileIds()]).toEqual([['c'], ['file-b', 'file-c']]);
  // An empty list of files deletes none of them, and the document still goes.
  await deletePatientDocuments(db, { documentIds: ['c'], fileIds: [] });
  expect([await idsOf(), await fileIds()]).toEqual([[], ['file-b', 'file-c']]);
});

it('refuses to rename a document that is gone, with a sentence for the user', async () => {
  await expect(renamePatientDocument(db, { documentId: 'gone', name: 'a.jpg' })).rejects.toThrow(DOCUMENT_GONE_ERROR);
});
