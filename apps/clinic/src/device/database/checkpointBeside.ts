import type { SyncStatus } from '@powersync/common';

/** A shorter download is over before another worker has started. */
const LONG_DOWNLOAD_ROWS = 50_000;

type Database = {
  registerListener(listener: { statusChanged: (status: SyncStatus) => void }): () => void;
};

/**
 * A long download fills the write-ahead log again and again. The connection that stores what arrives would stop each
 * time to move the log into the database (a checkpoint), so a worker of its own does that meanwhile.
 */
export const checkpointBeside = (
  powersync: Database,
  runOnEachConnection: (sql: string) => Promise<void>,
  fileName: string,
  addWorker: () => Worker,
) => {
  const setOwnCheckpoints = (isOn: boolean) => runOnEachConnection(`PRAGMA wal_autocheckpoint = ${Number(isOn)}`);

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
      // If the connection is closed or the worker doesn't start, the connections go on making their own checkpoints.
      if (isLong !== wasLong) change = change.then(isLong ? begin : end).catch(() => {});
    },
  });
};
