import type { SyncStatus } from '@powersync/common';
import { expect, it, vi } from 'vitest';
import { checkpointBeside } from './checkpointBeside';

const open = (startWorker: (worker: Worker) => void) => {
  /** Whether the connections make checkpoints themselves. */
  let own = '1';
  const runOnEachConnection = async (sql: string) => {
    own = sql.replace('PRAGMA wal_autocheckpoint = ', '');
  };
  let tell = (_: SyncStatus) => {};
  const worker = { postMessage: vi.fn() } as unknown as Worker;
  const addWorker = vi.fn(() => worker);
  const registerListener = ({ statusChanged }: { statusChanged: typeof tell }) => {
    tell = statusChanged;
    return () => {};
  };
  checkpointBeside({ registerListener }, runOnEachConnection, 'rana.db', addWorker);
  const download = async (totalOperations?: number) => {
    tell({ downloadProgress: totalOperations ? { totalOperations } : null } as SyncStatus);
    // Gives the queued `begin` its turn, so that the worker's handlers are set before
    // `startWorker` calls one.
    await vi.waitFor(() => undefined);
    if (addWorker.mock.calls.length > 0) startWorker(worker);
  };
  return { own: () => own, worker, addWorker, download };
};

it('leaves checkpoints to another worker for as long as much is downloaded', async () => {
  const { own, worker, addWorker, download } = open((worker) => worker.onmessage?.({} as MessageEvent));
  await download(3000);
  await download();
  expect(addWorker).not.toHaveBeenCalled();
  await download(900_000);
  // The same report again must not add a second worker.
  await download(900_000);
  await vi.waitFor(() => expect(own()).toBe('0'));
  expect(vi.mocked(worker.postMessage).mock.calls).toEqual([['rana.db']]);
  await download();
  await vi.waitFor(() => expect(worker.postMessage).toHaveBeenLastCalledWith('end'));
  expect(own()).toBe('1');
  expect(addWorker).toHaveBeenCalledOnce();
});

it('goes on as before where the worker does not start', async () => {
  const { own, download } = open((worker) => worker.onerror?.({} as ErrorEvent));
  await download(900_000);
  // Lets the failed start run to its end: `own` is '1' from the beginning, so an earlier check
  // would prove nothing.
  await new Promise((resolve) => setTimeout(resolve));
  expect(own()).toBe('1');
});
