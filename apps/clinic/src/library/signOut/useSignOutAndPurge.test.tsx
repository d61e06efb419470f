/*
 * Checks whose data a sign-out wipes besides that of the current user. Five former users get a
 * database, or none where it is damaged, along with a file and the same server. Since
 * signOutAndPurge is mocked, the test takes the purge that the hook passed to it and runs it
 * itself.
 */
import { renderHook } from '@testing-library/react';
import { afterAll, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { PendingUploads } from '../data/upload/PendingUploads';
import { completeServer$, noteUserOnDevice } from '../data/usersOnDevice';
import { makeNodeDevice } from '../files/fixtures/makeNodeDevice';
import { signOutAndPurge } from './signOutAndPurge';
import { useSignOutAndPurge } from './useSignOutAndPurge';

const device = makeNodeDevice();
afterAll(() => device.remove());
/**
 * One object stands behind both useSystem and system$, because the hook returns early when the two
 * differ.
 */
const { systems, current } = vi.hoisted(() => ({ systems: new Map<string, object>(), current: { purge: vi.fn() } }));
vi.mock('#/device/files', () => ({ openUserFiles: (userId: string) => device.openUserFiles(userId) }));
vi.mock('../data/liveQueries', () => ({ useSystem: () => current }));
vi.mock('../data/system', () => ({
  system$: { peek: () => current },
  makeDataSystem: (userId: string) => systems.get(userId),
}));
vi.mock('../tracking/useTracking', () => ({ useTracking: () => ({}) }));
vi.mock('./askAboutFormerUsers', () => ({ askAboutFormerUsers: async () => {} }));
vi.mock('./signOutAndPurge', () => ({ signOutAndPurge: vi.fn() }));

/**
 * Without seen_at, the refusal counts as not yet dismissed.
 */
const withRefused = async (table_name: string, seen_at?: string) => {
  const database = await openTestDatabase();
  const value = JSON.stringify({ file_id: 'smile', name: 'ابتسامة.jpg' });
  await database.insert('refused_changes', { id: '1', table_name, operation: 'insert', value, seen_at });
  return database;
};
const withUnsent = async () => {
  const database = await openTestDatabase();
  await database.insert('patient_profiles', { id: 'sulafa' });
  return database;
};

it('leaves the data of former users here who have something unsent or refused, or whose database does not open', async () => {
  const purged: string[] = [];
  const databases = {
    photo: await withRefused('patient_documents'),
    patient: await withRefused('patient_profiles'),
    dismissed: await withRefused('patient_profiles', '2026-11-30T09:00:00.000Z'),
    // Their number was lost in a power cut.
    unsent: await withUnsent(),
    damaged: undefined,
  };
  for (const [userId, database] of Object.entries(databases)) {
    const purge = async () => void purged.push(userId);
    // For the damaged database this resolves to undefined and follows nothing. If a later step
    // then throws, purgeIfSent takes that for unsent data and closes the system instead of wiping
    // it.
    const open = async () => database && new PendingUploads(userId).follow(database.powersync);
    systems.set(userId, { db: database?.db, open, close: async () => {}, purge });
    noteUserOnDevice(userId);
    completeServer$(userId).set('this run');
    // The file alone keeps nobody's data: the user 'dismissed' has it too, and is wiped.
    await device.openUserFiles(userId).attachments.copyFrom('patient_document/smile', import.meta.filename);
  }
  // With no user signed in, the hook looks the server up under this key. It has to be the server
  // of the former users, or they would not be among those considered.
  completeServer$('').set('this run');
  const { result } = renderHook(() => useSignOutAndPurge());
  await result.current();
  await vi.mocked(signOutAndPurge).mock.calls[0]?.[0].purge?.();
  // Only this user has nothing unsent and no refusal that is still to be seen.
  expect(purged).toEqual(['dismissed']);
});
