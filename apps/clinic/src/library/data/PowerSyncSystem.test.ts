import type { CommonPowerSyncDatabase } from '@powersync/common';
import { beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '../../../test/openTestDatabase';
import { PowerSyncSystem } from './PowerSyncSystem';

const device = vi.hoisted(() => ({
  events: [] as string[],
  connect: vi.fn(async () => {}),
  removal: Promise.resolve(),
  next: undefined as unknown,
}));
vi.mock('../../device/database', () => ({
  createDatabase: () => {
    device.events.push('open');
    return device.next;
  },
  removeDatabase: async (fileName: string) => {
    device.events.push(`remove ${fileName}`);
    await device.removal;
    device.events.push('removed');
  },
}));

const makeSystem = async (userId = 'rana') => {
  const { powersync } = await openTestDatabase();
  // The engine waits for the first sync of a server that is not there.
  const database = Object.assign(powersync, { connect: device.connect, waitForFirstSync: () => new Promise(() => {}) });
  device.next = database as CommonPowerSyncDatabase;
  const config = { powersyncUrl: '', supabaseUrl: '', isResumableUploadSupported: true, supabase: {} as never };
  return new PowerSyncSystem(config, userId);
};

beforeEach(() => {
  device.events.length = 0;
  device.connect.mockClear();
});

it('opens once, however often it is asked, and tells of local writes that wait', async () => {
  const system = await makeSystem();
  await Promise.all([system.init(), system.init(), system.initialised]);
  expect(device.events).toEqual(['open']);
  expect(device.connect).toHaveBeenCalledOnce();
  expect(system.currentStatus).toMatchObject({ isFirstSyncCompleted: false, pendingUploadCount: 0 });

  const statuses = vi.fn();
  const ended = new AbortController();
  system.listenToStatusChange(statuses, ended.signal);
  await system.db
    .insertInto('patient_profile_labels')
    .values({ id: 'a', label: 'أ' } as never)
    .execute();
  await vi.waitFor(() => expect(system.currentStatus.pendingUploadCount).toBe(1));
  expect(statuses).toHaveBeenLastCalledWith(expect.objectContaining({ pendingUploadCount: 1 }));
  expect(await system.searchTable('patient_profiles', 'ليان')).toEqual([]);
  ended.abort();
  await Promise.all([system.close(), system.close()]);
});

it('lets the next sign-in of a user wait until the wipe of the last one is over', async () => {
  let finishRemoval = () => {};
  device.removal = new Promise((resolve) => {
    finishRemoval = resolve;
  });
  const old = await makeSystem();
  await old.init();
  const wipe = old.purge();
  const fresh = await makeSystem();
  const opening = fresh.init();
  await vi.waitFor(() => expect(device.events).toContain('remove quorvelane-rana.db'));
  expect(device.events).toEqual(['open', 'remove quorvelane-rana.db']);
  finishRemoval();
  await Promise.all([wipe, opening]);
  expect(device.events).toEqual(['open', 'remove quorvelane-rana.db', 'removed', 'open']);
  expect(old.currentStatus).toMatchObject({ isFirstSyncCompleted: false, pendingUploadCount: 0 });
  await fresh.close();
});

it('reports a wipe that failed, and stays usable for another try', async () => {
  device.removal = Promise.reject(new Error('locked'));
  const system = await makeSystem();
  await system.init();
  await expect(system.purge()).rejects.toThrow('locked');
  device.removal = Promise.resolve();
  await expect(system.purge()).resolves.toBeUndefined();
});

it('wipes a damaged database, which can neither be opened nor closed', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const system = await makeSystem();
  const damaged = () => Promise.reject(new Error('file is not a database'));
  Object.assign(device.next as CommonPowerSyncDatabase, { init: damaged, close: damaged });
  await system.init();
  await system.purge();
  expect(device.events).toEqual(['open', 'remove quorvelane-rana.db', 'removed']);
});
