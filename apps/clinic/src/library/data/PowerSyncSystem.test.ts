/*
 * Exercises the life of a user's database on the device: opening, syncing, sending, closing and
 * wiping. `PowerSyncSystem` works on a real test database, while the connection, the upload, the
 * files and the removal of databases are mocks. `makeSystem` puts a database into `device.next`,
 * and the system takes it from there when it opens. The mocks note the order of events or return
 * promises that a test settles itself, which makes overlapping calls repeatable.
 */
import type { BaseObserver, CommonPowerSyncDatabase, SyncStatus } from '@powersync/common';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { isOfflineModeForced$ } from '../session/offline';
import { makeSession } from '../session/testSession';
import { takeIncompleteWipeNotice } from '../signOut/incompleteWipe';
import { PowerSyncSystem } from './PowerSyncSystem';
import { completeServer$, usersKnownToServer } from './usersOnDevice';

/**
 * State shared by the mock factories and the tests. `events` keeps the order of opening and
 * removal, `removal` decides when and how a removal ends, and `next` is the database that the next
 * opening gets.
 */
const device = vi.hoisted(() => ({
  events: [] as string[],
  connect: vi.fn(async () => {}),
  removal: Promise.resolve(),
  next: undefined as unknown,
  canKeep: true,
  protect: vi.fn(async () => {}),
  upload: vi.fn(async (): Promise<unknown> => ({ result: { status: 'success', refused: [] } })),
}));
vi.mock('./upload/createApiClient', () => ({
  createApiClient: () => ({ sync: { upload: { mutate: device.upload } } }),
}));
/**
 * One object stands for every engine that is opened, so tests can compare an engine with it
 * directly, and `start` and `stop` count across systems.
 */
const documents = vi.hoisted(() => ({
  start: vi.fn(async () => {}),
  stop: vi.fn(async () => {}),
  purge: vi.fn(async () => ({ filesRemoved: 0, failed: [] as string[] })),
}));
vi.mock('../files/openDocumentsEngine', () => ({ openDocumentsEngine: () => documents }));
const closeFiles = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('#/device/files', () => ({
  openUserFiles: () => ({ close: closeFiles }),
  purgeAttachmentsForUser: documents.purge,
}));
vi.mock('#/device/database', () => ({
  createDatabase: () => {
    device.events.push('open');
    // Read at the moment of opening. A system therefore has to be opened before `makeSystem` is
    // called again, or it would get the later system's database.
    return device.next;
  },
  removeDatabase: async (fileName: string) => {
    device.events.push(`remove ${fileName}`);
    // The removal stays unfinished for as long as this promise does, and fails if it rejects.
    await device.removal;
    device.events.push('removed');
  },
  canKeepDatabases: async () => device.canKeep,
  protectDatabases: device.protect,
}));

const makeSystem = async (userId = 'rana') => {
  const { powersync } = await openTestDatabase();
  // The engine waits for the first sync of a server that is not there.
  const never = () => new Promise<void>(() => {});
  // Overwrites methods on the real database object, so that no server is contacted while local
  // reads and writes still work.
  const database = Object.assign(powersync, { connect: device.connect, waitForFirstSync: never, waitForStatus: never });
  device.next = database as CommonPowerSyncDatabase;
  const auth = { getSession: async () => ({ data: { session: makeSession(userId) }, error: null }) };
  const config = { powersyncUrl: '', supabaseUrl: '', isResumableUploadSupported: true, supabase: { auth } as never };
  return new PowerSyncSystem(config, userId);
};

// `mockClear` forgets calls but keeps implementations. `removal` and `canKeep` are not reset here,
// so a test that changes them has to leave them usable for the next.
beforeEach(() => {
  device.events.length = 0;
  device.connect.mockClear();
  documents.start.mockClear();
  documents.stop.mockClear();
});

it('opens once, however often it is asked, and tells of local writes that wait', async () => {
  const system = await makeSystem();
  // Three overlapping requests share one opening and one connection.
  await Promise.all([system.init(), system.init(), system.initialised]);
  expect(device.events).toEqual(['open']);
  expect(device.connect).toHaveBeenCalledOnce();
  expect(system.currentStatus).toMatchObject({ isFirstSyncCompleted: false, pendingUploadCount: 0 });

  const statuses = vi.fn();
  const ended = new AbortController();
  system.listenToStatusChange(statuses, ended.signal);
  // Protection for the stored data is requested once something has been saved, not merely because
  // the database was opened.
  expect(device.protect).not.toHaveBeenCalled();
  await system.db
    .insertInto('patient_profile_labels')
    .values({ id: 'a', label: 'أ' } as never)
    .execute();
  await vi.waitFor(() => expect(system.currentStatus.pendingUploadCount).toBe(1));
  await vi.waitFor(() => expect(device.protect).toHaveBeenCalledOnce());
  expect(statuses).toHaveBeenLastCalledWith(expect.objectContaining({ pendingUploadCount: 1 }));
  expect(await system.searchTable('patient_profiles', 'ليان')).toEqual([]);
  ended.abort();
  await Promise.all([system.close(), system.close()]);
});

it('stops syncing where the device is full, but for no other error, and still sends what is saved', async () => {
  const system = await makeSystem();
  await system.init();
  const disconnect = vi.fn(async () => {});
  const { database } = Object.assign(system.powersync as CommonPowerSyncDatabase, { disconnect });
  const fail = (message: string) => {
    const dataFlowStatus = { downloadError: new Error(message) };
    const status = { statusForPriority: () => undefined, dataFlowStatus } as unknown as SyncStatus;
    // Sends a made-up status through PowerSync's own listeners, the way a real one would arrive.
    // The cast is needed because the database's type doesn't offer this method.
    (system.powersync as unknown as BaseObserver).iterateListeners((listener) => listener.statusChanged?.(status));
  };
  // An ordinary download error has to leave the connection alone; it is the message that tells a
  // full device apart.
  fail('Failed to fetch');
  expect(disconnect).not.toHaveBeenCalled();
  fail('database or disk is full');
  expect(disconnect).toHaveBeenCalledOnce();
  expect(system.isDeviceFull$?.peek()).toBe(true);

  // Opening has already connected once, and that call must not count below.
  device.connect.mockClear();
  device.upload.mockClear();
  // None of the three ways to reconnect may start the download again while the device is full.
  await Promise.all([system.reconnect(), system.reconnectIfStale(), system.forceReconnect()]);
  expect(device.connect).not.toHaveBeenCalled();
  // Uploading doesn't depend on the stopped stream: a change saved now still goes out.
  await database.execute("INSERT INTO labs (id) VALUES ('a')");
  await vi.waitFor(() => expect(device.upload).toHaveBeenCalledOnce());
  await system.close();
});

/** A status of the engine: if something was saved during a first download, no stage counts as synced before the end. */
const downloading = (patients: number, others: number) =>
  ({
    statusForPriority: () => undefined,
    downloadProgress: {
      downloadedOperations: patients + others,
      // The patients' stage has 10 operations here, so 5 of them give a fraction of 0.5 and 10
      // give 1.
      untilPriority: () => ({ downloadedOperations: patients, downloadedFraction: patients / 10 }),
    },
  }) as unknown as SyncStatus;

it('lets a new device search once all patients are there, also when it saves meanwhile', async () => {
  const system = await makeSystem();
  let tell = (_status: SyncStatus): boolean => false;
  const waitForStatus = (isReached: (status: SyncStatus) => boolean) =>
    new Promise<void>((resolve) => {
      // Keeps the system's own condition within reach, so that the test can feed it one status
      // after another and see its verdict.
      tell = (status) => {
        if (isReached(status)) resolve();
        return isReached(status);
      };
    });
  // Has to happen before `init`, which uses the database's waiting methods.
  Object.assign(device.next as CommonPowerSyncDatabase, { waitForStatus });
  await system.init();
  await system.powersync?.execute("INSERT INTO patient_profiles (id, first_name) VALUES ('a', 'ليان')");
  const find = () => system.searchTable('patient_profiles', 'ليان');
  expect(await find()).toEqual([]);
  const looksAgain = vi.fn();
  const ended = new AbortController();
  await system.watch('', [], { onResult: looksAgain }, { signal: ended.signal, tables: ['patient_profiles'] });
  await vi.waitFor(() => expect(looksAgain).toHaveBeenCalled());
  // The watch reports once on its own at the beginning; only a later call shows that the search
  // has become ready.
  looksAgain.mockClear();
  // 5 of 10 is too early. 10 of 10 with nothing beyond is not enough either; the first operation
  // of a later stage, 11 in total, shows that the patients are complete.
  expect([downloading(5, 0), downloading(10, 0), downloading(10, 1)].map(tell)).toEqual([false, false, true]);
  await vi.waitFor(async () => expect(await find()).toEqual([{ id: 'a' }]));
  // No patient row has changed in between, yet queries on the table must run again, since the
  // search now finds what it didn't before.
  await vi.waitFor(() => expect(looksAgain).toHaveBeenCalled());
  ended.abort();
  await system.close();
});

it('opens although the search cannot be prepared', async () => {
  const system = await makeSystem();
  // Fails as on a full device. The database must still open, with the search as the only loss.
  const writeTransaction = () => Promise.reject(new Error('database or disk is full'));
  Object.assign(device.next as CommonPowerSyncDatabase, { writeTransaction });
  await system.init();
  expect(system.isOpen).toBe(true);
  await system.close();
});

it('lets the next sign-in of a user wait until the wipe of the last one is over', async () => {
  let finishRemoval = () => {};
  device.removal = new Promise((resolve) => {
    finishRemoval = resolve;
  });
  const old = await makeSystem();
  await old.init();
  // Left unawaited: the wipe hangs in the removal until `finishRemoval` is called, and the same
  // user signs in meanwhile.
  const wipe = old.purge();
  const fresh = await makeSystem();
  const opening = fresh.init();
  await vi.waitFor(() => expect(device.events).toContain('remove quorvelane-rana.db'));
  // The second system has been asked to open but hasn't: opening now would put a new database
  // where the old one is about to be deleted.
  expect(device.events).toEqual(['open', 'remove quorvelane-rana.db']);
  finishRemoval();
  await Promise.all([wipe, opening]);
  expect(device.events).toEqual(['open', 'remove quorvelane-rana.db', 'removed', 'open']);
  expect(old.currentStatus).toMatchObject({ isFirstSyncCompleted: false, pendingUploadCount: 0 });
  await fresh.close();
});

it('reports a wipe that failed, and stays usable for another try', async () => {
  device.removal = Promise.reject(new Error('locked'));
  // Nobody awaits it until `purge` does: it would count as an unhandled rejection.
  device.removal.catch(() => {});
  const system = await makeSystem();
  await system.init();
  await expect(system.purge()).rejects.toThrow('locked');
  // Lets the second try succeed, and leaves a settled promise for the tests that follow.
  device.removal = Promise.resolve();
  await expect(system.purge()).resolves.toBeUndefined();
});

it('starts the documents engine once for all who ask', async () => {
  const system = await makeSystem();
  await system.init();
  const [engine, same] = await Promise.all([system.ensureDocuments(), system.ensureDocuments()]);
  expect(documents.start).toHaveBeenCalledOnce();
  expect(same).toBe(engine);
  expect(system.documents).toBe(engine);
  await system.close();
  expect(documents.stop).toHaveBeenCalledOnce();
});

it('closes the files that were read before the documents engine has started', async () => {
  const system = await makeSystem();
  await system.init();
  // The mock makes a new object for each opening, so equal identity shows that the files are
  // opened once and kept.
  expect(system.files).toBe(system.files);
  await system.close();
  expect(closeFiles).toHaveBeenCalledOnce();
  // Wrapped in a function because the getter itself throws.
  expect(() => system.files).toThrow('closed');
});

it('starts another documents engine for whoever asks after one that could not start', async () => {
  const system = await makeSystem();
  await system.init();
  documents.start.mockRejectedValueOnce(new Error('The files do not open'));
  // A failed start must not be remembered, or whoever asks next would get the same rejection.
  await expect(system.ensureDocuments()).rejects.toThrow('do not open');
  await expect(system.ensureDocuments()).resolves.toBe(documents);
});

it('closes a documents engine that is just starting, and starts none afterwards', async () => {
  const system = await makeSystem();
  await system.init();
  let noteStart = () => {};
  const starting = new Promise<void>((resolve) => {
    noteStart = resolve;
  });
  // Signals that the start has been called, so that `close` comes while `ensureDocuments` is still
  // under way.
  documents.start.mockImplementationOnce(async () => noteStart());
  const engine = system.ensureDocuments();
  await starting;
  await system.close();
  expect(documents.stop).toHaveBeenCalledOnce();
  // The early caller's promise still settles without an error, although the engine has been
  // stopped in the meantime.
  await engine;

  const closed = await makeSystem();
  await closed.init();
  await closed.close();
  documents.start.mockClear();
  await expect(closed.ensureDocuments()).rejects.toThrow('closed');
  expect(documents.start).not.toHaveBeenCalled();
});

it('says when files of the user could not be removed, and has them removed at the next sign-out', async () => {
  const system = await makeSystem();
  await system.init();
  completeServer$('rana').set('former run');
  expect(usersKnownToServer('restored')).not.toContain('rana');
  // One kind of file fails in the first wipe only; the second falls back to the default answer, in
  // which nothing fails.
  documents.purge.mockResolvedValueOnce({ filesRemoved: 1, failed: ['renditions'] });
  await system.purge();
  // The database goes even though some files remain.
  expect(device.events).toContain('removed');
  expect(await takeIncompleteWipeNotice()).toBe(true);
  // The user counts as known again, so that the leftover files aren't forgotten; the complete wipe
  // below takes the user off the list.
  expect(usersKnownToServer('restored')).toContain('rana');
  await system.purge();
  expect(await takeIncompleteWipeNotice()).toBe(false);
  expect(usersKnownToServer('restored')).not.toContain('rana');
});

const makeDamagedSystem = async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const system = await makeSystem();
  const damaged = () => Promise.reject(new Error('file is not a database'));
  // Neither `init` nor `close` of the database works, yet the system's own `init` is expected to
  // resolve, leaving it unopened.
  Object.assign(device.next as CommonPowerSyncDatabase, { init: damaged, close: damaged });
  await system.init();
  return system;
};

it('wipes a damaged database, which can neither be opened nor closed', async () => {
  const system = await makeDamagedSystem();
  await system.purge();
  // The failing `close` doesn't hold up the removal; a damaged database could otherwise never be
  // got rid of.
  expect(device.events).toEqual(['open', 'remove quorvelane-rana.db', 'removed']);
});

it('tells a damaged database from a browser that keeps none', async () => {
  expect(await makeDamagedSystem()).toMatchObject({ isOpen: false, isUnsupported: false });
  // The same failure to open now counts as an unsupported browser, because the device says that it
  // can't keep databases.
  device.canKeep = false;
  expect(await makeDamagedSystem()).toMatchObject({ isOpen: false, isUnsupported: true });
  device.canKeep = true;
});

it('sends what waits before its user leaves, and counts what could not be sent', async () => {
  const system = await makeSystem();
  await system.init();
  expect(await system.sendPendingChanges()).toBe(0);
  // Still being stored when it is asked for.
  void system.powersync?.execute("INSERT INTO patient_profile_labels (id, label) VALUES (uuid(), 'أ'), (uuid(), 'ب')");
  device.upload.mockRejectedValueOnce(new TypeError('fetch failed'));
  // One failed request leaves both rows waiting, hence 2. The next attempt sends them, and 0
  // remain.
  expect(await system.sendPendingChanges()).toBe(2);
  expect(await system.sendPendingChanges()).toBe(0);
  await system.close();
});

describe('a stream that may be dead', () => {
  type Check = 'reconnectIfStale' | 'reconnectIfStreamStalled';
  type Engine = {
    connected?: boolean;
    connecting?: boolean;
    uploading?: boolean;
    silentSeconds?: number;
    pending?: number;
  };

  // Returns how often a check made the connection anew, given a state of the engine. With
  // `secondsUntilNextCheck`, the check runs a second time that much later, which shows whether a
  // fresh attempt is left in peace.
  const countReconnects = async (check: Check, engine: Engine, secondsUntilNextCheck = 0) => {
    const { connected = false, connecting = false, uploading = false, silentSeconds, pending = 0 } = engine;
    const system = await makeSystem();
    await system.init();
    for (let i = 0; i < pending; i++) await system.powersync?.execute('INSERT INTO labs (id) VALUES (uuid())');
    // The count of waiting changes follows the writes with a delay, and the checks depend on it.
    await vi.waitFor(() => expect(system.currentStatus.pendingUploadCount).toBe(pending));
    const now = Date.now();
    const lastSyncedAt = silentSeconds === undefined ? undefined : new Date(now - silentSeconds * 1000);
    const currentStatus = { connected, connecting, lastSyncedAt, dataFlowStatus: { uploading } };
    // Replaces the engine's status on the database object, so the system reads these values
    // instead of those of a real stream.
    Object.assign(system.powersync ?? {}, { currentStatus });
    device.connect.mockClear();
    // The clock stands still during the check, so a silence of 300 seconds is exactly that and
    // can't slip over the limit.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(now);
    await system[check]();
    clock.mockReturnValue(now + secondsUntilNextCheck * 1000);
    if (secondsUntilNextCheck) await system[check]();
    clock.mockRestore();
    const reconnects = device.connect.mock.calls.length;
    await system.close();
    return reconnects;
  };

  // The last two numbers are the seconds until a second check and the expected reconnections. A
  // silence of 300 seconds is still accepted and 301 is not, while 46 are enough once a change
  // waits. At 301 seconds with a second check 10 seconds later, the silence has grown to 311, but
  // the count stays 1.
  it.each<[string, Check, Engine, number, number]>([
    ['is left alone before the first sync', 'reconnectIfStreamStalled', { pending: 1 }, 0, 0],
    ['may be silent for minutes', 'reconnectIfStreamStalled', { silentSeconds: 300 }, 0, 0],
    ['is made anew after five', 'reconnectIfStreamStalled', { silentSeconds: 301 }, 0, 1],
    ['may be silent for less while changes wait', 'reconnectIfStreamStalled', { silentSeconds: 46, pending: 1 }, 0, 1],
    [
      'waits while they are being sent',
      'reconnectIfStreamStalled',
      { silentSeconds: 299, pending: 1, uploading: true },
      0,
      0,
    ],
    ['is given time to recover', 'reconnectIfStreamStalled', { silentSeconds: 301 }, 10, 1],
    ['is made anew on return, though it seems alive', 'reconnectIfStale', { connected: true }, 0, 1],
    ['is made anew on return once', 'reconnectIfStale', {}, 5, 1],
    ['is left alone while it connects', 'reconnectIfStale', { connecting: true }, 0, 0],
  ])('%s', async (_, check, engine, secondsUntilNextCheck, reconnects) => {
    expect(await countReconnects(check, engine, secondsUntilNextCheck)).toBe(reconnects);
  });

  it('is left alone without a network', async () => {
    isOfflineModeForced$.set(true);
    // Connected and silent for 999 seconds would trigger both checks; being offline has to
    // outweigh that.
    const engine = { connected: true, silentSeconds: 999 };
    expect(await countReconnects('reconnectIfStale', engine)).toBe(0);
    expect(await countReconnects('reconnectIfStreamStalled', engine)).toBe(0);
    isOfflineModeForced$.set(false);
  });
});
