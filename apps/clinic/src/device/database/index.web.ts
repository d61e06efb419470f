import { PowerSyncDatabase, WASQLiteVFS, type WebDBAdapter, WebRemote } from '@powersync/web';
import { pause } from '#/utils/pause';
import { answerInTime } from './answerInTime';
import { checkpointBeside } from './checkpointBeside';
import { closeInTime } from './closeInTime';
import type { CanKeepDatabases, CreateDatabase, ProtectDatabases, RemoveDatabase } from './Database';
import { keepLogShort } from './keepLogShort';
import { leaveInTime } from './leaveInTime';
import { limitCaches } from './limitCaches';
import { onEachConnection } from './onEachConnection';
import { openReaderAhead } from './openReaderAhead';
import { openWorker } from './openWorker';
import { readBesideWrites } from './readBesideWrites';
import { repeatChanges } from './repeatChanges';
import { shareTurns } from './shareTurns';

/*
 * A user's database in a browser: SQLite in a worker, in files that only this site can open (OPFS). Two drivers store
 * it:
 * - In Chromium since version 122 `OPFSWriteAheadVFS`, where one connection can read while the sync writes on another.
 *   Which of the two a read takes is up to `readBesideWrites`. The build makes the driver faster, and safe when the
 *   power goes (`chromiumStorage`).
 * - Elsewhere `OPFSCoopSyncVFS`, where one connection at a time has the files. So what a page asks and saves within a
 *   moment shares a turn (`shareTurns`), and `databaseWorker.js` mends what a closed tab would break.
 *
 * `@powersync/web` must be 2.4.2 or newer: before, two open tabs lost saved rows.
 */

/** The engine's worker, put into the web build beside the pages. All tabs that ask for the same address share it. */
const WORKER = `/@powersync/worker.js?${process.env.EXPO_PUBLIC_ENGINE_VERSION}`;
/** The database's worker with the other, slower driver. */
const MENDED_WORKER = '/@powersync/databaseWorker.js';
const CHECKPOINT_WORKER = '/@powersync/checkpointWorker.js';

/**
 * Connections that read beside the writing one, where the browser allows it: with two, what takes long, such as the
 * figures of all time, holds up no screen. Each is a worker with its own memory, and the first download needs that
 * itself.
 */
const READERS = { usual: 2, inFirstSession: 1 };

/**
 * The storage in the browser takes its time for each page, not for its bytes: with the usual 4 kB, the first download
 * spends more of it on storing than on anything else. Firefox takes still longer for each. A database keeps the size
 * that it was made with.
 */
const PAGE_BYTES = { fast: 16_384, usual: 65_536 };

/** What each connection keeps of the database in memory. With more, a browser takes over 1 GB during a first download. */
const CACHE_KB = 25_600;

const REMOVAL_TRIES = 20;
const REMOVAL_PAUSE_MS = 100;

const findFile = async (name: string) => {
  try {
    return await (await (await navigator.storage.getDirectory()).getFileHandle(name)).getFile();
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotFoundError') return;
    throw error;
  }
};

/**
 * Whether the fast driver has this database. It opens a file several times, which only Chromium can, since the version
 * that brought `union`. A database stays with its driver until its user signs out, also when the browser is replaced by
 * a newer or an older one: the other driver would not see what was saved last. Only the slow one keeps a journal.
 */
const isForFastDriver = async (fileName: string) => {
  if (!('userAgentData' in navigator) || (await findFile(`${fileName}-journal`))) return false;
  if ('union' in Set.prototype) return true;
  if ((await findFile(fileName))?.size) throw new Error('saved by a newer browser');
  return false;
};

/** Where the browser shares no workers, the page itself syncs. */
const fetchInTime = answerInTime((address, request) => fetch(address, request));
Object.assign(WebRemote.prototype, {
  fetch: ({ resource, request }: { resource: string; request: RequestInit }) => fetchInTime(resource, request),
});

/** The sync's worker is sent these settings, and a function can't be sent: there would be no sync. */
const sendPlainSettings = (database: WebDBAdapter) => {
  const getConfiguration = database.getConfiguration.bind(database);
  database.getConfiguration = () => ({ ...getConfiguration(), worker: undefined });
};

export const createDatabase: CreateDatabase = async ({ schema, fileName, logger }) => {
  // Chromium clears away what it has not promised to keep, also unsent changes. It shows no question, and refuses until
  // the site has been used for a while: so each start asks again.
  if ('userAgentData' in navigator) protectDatabases().catch(() => {});
  const isFast = await isForFastDriver(fileName);
  const isThere = isFast && Boolean(await findFile(fileName));
  const readers = isThere ? READERS.usual : isFast ? READERS.inFirstSession : 0;
  const workers: Worker[] = [];
  const addWorker = (address = isFast ? WORKER : MENDED_WORKER) => {
    const worker = openWorker(address);
    workers.push(worker);
    return worker;
  };
  const readersAhead: Worker[] = [];
  const database = new PowerSyncDatabase({
    schema,
    logger,
    database: {
      dbFilename: fileName,
      cacheSizeKb: CACHE_KB,
      additionalReaders: readers,
      vfs: isFast ? WASQLiteVFS.OPFSWriteAheadVFS : WASQLiteVFS.OPFSCoopSyncVFS,
      worker: (options) => {
        const ahead = readersAhead.shift();
        if (ahead) return ahead;
        const worker = addWorker();
        // The engine asks first for the connection that writes.
        if (isThere && workers.length === 1) {
          for (let reader = 0; reader < readers; reader++) {
            const readerAhead = addWorker();
            readersAhead.push(readerAhead);
            openReaderAhead(options, readerAhead, () => database.waitForReady());
          }
        }
        return worker;
      },
    },
    sync: { worker: WORKER },
  });
  sendPlainSettings(database.database as WebDBAdapter);
  closeInTime(database.database, workers);
  // Ahead of the engine's own first write. A file that can't be opened is reported by the database itself.
  database.database
    .writeLock((tx) => tx.execute(`PRAGMA page_size = ${isFast ? PAGE_BYTES.fast : PAGE_BYTES.usual}`))
    .catch(() => {});
  const runOnEachConnection = onEachConnection(database.database, readers);
  if (!isThere) limitCaches(runOnEachConnection, CACHE_KB, () => database.waitForReady());
  if (isFast) {
    const shortenLog = keepLogShort(database.database, () => database.currentStatus.downloadProgress !== null);
    // A page that seems ready is soon loaded again.
    if (!isThere) void database.waitForFirstSync().then(shortenLog);
    checkpointBeside(database, runOnEachConnection, fileName, () => addWorker(CHECKPOINT_WORKER));
    leaveInTime(database.database);
    readBesideWrites(database.database, readers);
    repeatChanges(database.database);
  } else shareTurns(database.database);
  return database;
};

const remove = async (folder: FileSystemDirectoryHandle, name: string) => {
  for (let tries = 1; ; tries++) {
    try {
      return await folder.removeEntry(name, { recursive: true });
    } catch (error) {
      if (error instanceof DOMException && error.name === 'NotFoundError') return;
      // The worker lets go of its files a moment after the database says that it is closed.
      if (tries === REMOVAL_TRIES) throw error;
      await pause(REMOVAL_PAUSE_MS);
    }
  }
};

export const canKeepDatabases: CanKeepDatabases = async () => {
  try {
    return Boolean(await navigator.storage.getDirectory());
  } catch {
    return false;
  }
};

export const protectDatabases: ProtectDatabases = async () => {
  if (!(await navigator.storage.persisted())) await navigator.storage.persist();
};

// The rows lie beside the named file, in files whose names begin with its own.
export const removeDatabase: RemoveDatabase = async (fileName) => {
  const folder = await navigator.storage?.getDirectory?.().catch((error: DOMException) => {
    // A private window keeps nothing. After any other failure something may still be there.
    if (!['SecurityError', 'NotSupportedError'].includes(error.name)) throw error;
  });
  if (!folder) return;
  const names: string[] = [];
  for await (const name of folder.keys()) if (name.startsWith(fileName)) names.push(name);
  for (const name of names) await remove(folder, name);
};
