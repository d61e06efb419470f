import type { DBAdapter, LockContext, SyncStatus } from '@powersync/common';

/** Fewer rows are stored before another worker is there. */
const LONG_DOWNLOAD_ROWS = 50_000;

type Database = {
  database: DBAdapter;
  registerListener(listener: { statusChanged: (status: SyncStatus) => void }): () => void;
};

/**
 * A long download fills the write-ahead log again and again. The connection that stores what arrives would stop each time
 * to move the log into the database (a checkpoint), so a worker of its own does that meanwhile.
 */
export const checkpointBeside = (powersync: Database, fileName: string, addWorker: () => Worker) => {
  const { database } = powersync;
  // Before `readBesideWrites` has reads wait for what was saved: these save nothing.
  const connections = [database.writeLock.bind(database), database.readLock.bind(database)];
  const setOwnCheckpoints = (isOn: boolean) =>
    Promise.all(
      connections.map((use) => use((tx: LockContext) => tx.execute(`PRAGMA wal_autocheckpoint = ${Number(isOn)}`))),
    );

  let worker: Worker | undefined;
  const begin = async () => {
    const opened = addWorker();
    const isReady = new Promise((resolve, reject) => {
      opened.onmessage = resolve;
      opened.onerror = reject;
    });
    opened.postMessage(fileName);
    await isReady;
    worker = opened;
    await setOwnCheckpoints(false);
  };
  const end = async () => {
    await setOwnCheckpoints(true);
    worker?.postMessage('end');
  };

  let isLong = false;
  let change = Promise.resolve();
  powersync.registerListener({
    statusChanged: ({ downloadProgress }) => {
      const wasLong = isLong;
      isLong = (downloadProgress?.totalOperations ?? 0) > LONG_DOWNLOAD_ROWS;
      // A connection that is closed, or a worker that doesn't start, leaves all as it was.
      if (isLong !== wasLong) change = change.then(isLong ? begin : end).catch(() => {});
    },
  });
};
