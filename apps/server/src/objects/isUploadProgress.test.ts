import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { restoreRows } from '../restore/restoreRows.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { rows, store } = server.services;
const { organizationId, members } = await server.makeClinic({ owner: ['owner'], doctor: ['doctor'] });
const { userId, memberId } = members.doctor;
const { send } = makeDevice(() => server.services, userId);

const times = { created_at: '2026-12-01T08:00:00.000Z', updated_at: '2026-12-01T08:00:00.000Z' };
const later = '2026-12-01T08:01:00.000Z';
const file = { organization_id: organizationId, upload_status: 'queued', ...times };
let [fileId, document] = ['', ''];
beforeEach(() => {
  const patient = randomUUID();
  [fileId, document] = [randomUUID(), randomUUID()];
  const paper = { patient_profile_id: patient, file_id: fileId, name: 'صورة', upload_status: 'queued', ...times };
  const refused = send(
    ['insert', 'patient_profiles', patient, { organization_id: organizationId, ...times }],
    ['insert', 'files', fileId, file],
    ['insert', 'patient_documents', document, paper],
  );
  expect(refused).toEqual([]);
});

const tell = (upload_status: string) => {
  const standing = { upload_status, upload_error: null, num_retries: 1, updated_at: later };
  return send(['update', 'files', fileId, standing], ['update', 'patient_documents', document, standing]);
};
const statuses = () => [
  rows.read('files', fileId)?.upload_status,
  rows.read('patient_documents', document)?.upload_status,
];

it('leaves an upload’s progress out of the history, and nothing else', () => {
  const history = () => store.sqlite.prepare('select metadata from audit_log').pluck().all();
  const before = history().length;
  tell('processing');
  send(['update', 'files', fileId, { size_bytes: 12 }]);
  expect(statuses()).toEqual(['processing', 'processing']);
  expect(history()).toHaveLength(before);
  send(['update', 'patient_documents', document, { name: 'أشعة', upload_status: 'failed' }]);
  expect(history()).toHaveLength(before + 1);
});

it('believes no device that bytes have arrived, unless it brings back rows that the server has lost', () => {
  tell('processing');
  expect(tell('succeeded')).toEqual([]);
  expect(statuses()).toEqual(['processing', 'processing']);
  const another = randomUUID();
  send(['insert', 'files', another, { ...file, upload_status: 'succeeded' }]);
  expect(rows.read('files', another)?.upload_status).toBe('queued');

  const kept = { ...file, upload_status: 'succeeded', updated_at: '2026-12-01T08:02:00.000Z' };
  restoreRows(server.services, userId, [{ table_name: 'files', id: fileId, value: kept }]);
  expect(rows.read('files', fileId)?.upload_status).toBe('succeeded');
  // Such files came before the server kept any bytes.
  tell('succeeded');
  expect(rows.read('files', fileId)?.upload_status).toBe('succeeded');
});

it('refuses silently an upload’s progress from the device of somebody who may not write any more', () => {
  const membership = rows.read('user_organization_associations', memberId);
  if (!membership) throw new Error('No member');
  for (const lost of [{ roles: '[]' }, { disabled_at: later }]) {
    store.transaction(() => {
      rows.write('user_organization_associations', { ...membership, ...lost });
      resolveRights(rows, userId, organizationId);
    });
    expect(tell('failed')).toEqual([]);
    expect(statuses()).toEqual(['queued', 'queued']);
    const renamed = send(['update', 'patient_documents', document, { name: 'صورة', upload_status: 'failed' }]);
    // Also when it is the stored name: the answer would tell what it is.
    expect(renamed).toMatchObject([{ code: 'forbidden' }]);
  }
});
