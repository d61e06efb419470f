/*
 * Writes a clinic's data to a zip file in a worker thread and gives it its final path in the
 * folder "backups" beside the database. makeCopyFile prepares the folder, demands room, and passes
 * an order to inWorker, whose answer it returns after the rename.
 */
import { mkdir, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { demandRoom } from '../store/demandRoom.ts';
import type { Store } from '../store/store.ts';
import type { CopyContent, CopyOrder } from './writeCopy.ts';

const inWorker = (order: CopyOrder, signal: AbortSignal) =>
  new Promise<CopyContent>((resolve, reject) => {
    // A signal that has already aborted fires no further event, so the listener below would never
    // stop the worker. Thrown here, the reason rejects the promise.
    signal.throwIfAborted();
    const worker = new Worker(new URL('./copyWorker.mjs', import.meta.url), { workerData: order });
    const stop = () => void worker.terminate();
    signal.addEventListener('abort', stop);
    let content: CopyContent | undefined;
    worker.on('message', (message: CopyContent) => {
      content = message;
    });
    worker.on('error', reject);
    worker.on('exit', () => {
      signal.removeEventListener('abort', stop);
      // The outcome waits for the exit, when the worker no longer writes to the file. After an
      // error the promise is already rejected, and this changes nothing.
      if (content) resolve(content);
      else reject(signal.aborted ? signal.reason : new Error('The copy was not finished'));
    });
  });

export const copiesFolder = ({ sqlite }: Store): string => join(dirname(sqlite.name), 'backups');
export const copyPath = (store: Store, backupId: string): string => join(copiesFolder(store), `${backupId}.zip`);

/** Makes the file of a copy, which has its name only once it is whole. */
export const makeCopyFile = async (
  store: Store,
  { organizationId, backupId }: { organizationId: string; backupId: string },
  signal: AbortSignal,
): Promise<CopyContent> => {
  const folder = copiesFolder(store);
  await mkdir(folder, { recursive: true, mode: 0o700 });
  await demandRoom(folder);
  const path = copyPath(store, backupId);
  const unfinished = `${path}.part`;
  try {
    const content = await inWorker({ database: store.sqlite.name, organizationId, path: unfinished }, signal);
    await rename(unfinished, path);
    return content;
  } finally {
    // After a failure this removes the partial file; after the rename nothing has that name, which
    // force tolerates.
    await rm(unfinished, { force: true });
  }
};
