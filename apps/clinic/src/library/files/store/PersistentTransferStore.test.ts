/*
 * Tests the transfer store over a real row store, with only the gateway mocked. Several stores
 * opened on one device stand in for tabs and restarts: each has its own mutex and listeners, so
 * what they share is the device's text store alone. The cases cover how a change is merged into
 * the current row, when the gateway and the listeners hear of it, and what happens to late,
 * cancelled or failing writes.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeNodeDevice, type NodeDevice } from '../fixtures/makeNodeDevice';
import { createNativeTransferRowStore } from './createNativeTransferRowStore';
import { PersistentTransferStore } from './PersistentTransferStore';

const gateway = {
  getFile: vi.fn(async () => null),
  applyFilePatch: vi.fn(async () => {}),
  reflectTransfer: vi.fn(async () => {}),
};
let device: NodeDevice;
/** Each call is another tab, or the next start. */
const openStore = () => {
  // Two stores don't share a mutex, so between them only the text store's `update` keeps a read
  // and its write together.
  const { transfers } = device.reopen().openUserFiles('noor');
  return new PersistentTransferStore(createNativeTransferRowStore(transfers), gateway);
};
let store: PersistentTransferStore;

beforeEach(() => {
  vi.clearAllMocks();
  device = makeNodeDevice();
  store = openStore();
});
afterEach(() => device.remove());

const upload = { fileId: 'scan', kind: 'upload' } as const;

it('fills a new row up with defaults, and keeps it for the next start', async () => {
  await store.apply({ ...upload, transfer: { status: 'paused' } });
  // Only the status comes from the change. `newRow` passes 0 as `now`, and `apply` sets no time of
  // its own, so `updatedAt` stays 0 until a change names it.
  const row = {
    ...upload,
    collection: 'unknown',
    status: 'paused',
    urgency: 'delayed',
    progress: null,
    error: null,
    errorCode: null,
    numRetries: 0,
    pinned: false,
    isExplicitlyRequested: false,
    sessionId: null,
    nextEligibleAt: null,
    updatedAt: 0,
  };
  expect(await openStore().getTransfer('scan', 'upload')).toEqual(row);
  expect(gateway.reflectTransfer.mock.calls).toEqual([['scan', 'upload', row]]);
});

it('writes a new status into the clinic’s rows, but no progress', async () => {
  await store.apply({ ...upload, transfer: { status: 'queued' } });
  await store.apply({ ...upload, transfer: { status: 'processing' } });
  // Both calls above changed the status, from no row to queued and then to processing, so each was
  // reflected. Clearing leaves only the progress change to be checked.
  gateway.reflectTransfer.mockClear();
  // The status is processing before and after, so nothing is reflected. The file patch doesn't
  // depend on the status and is still written.
  await store.apply({ ...upload, transfer: { progress: 0.5, updatedAt: 7 }, file: { sizeBytes: 9 } });
  expect(gateway.reflectTransfer).not.toHaveBeenCalled();
  expect(gateway.applyFilePatch).toHaveBeenCalledWith('scan', { sizeBytes: 9 });
});

it('keeps what another tab has just changed', async () => {
  const otherTab = openStore();
  await store.apply({ ...upload, transfer: { status: 'processing', collection: 'patient_document' } });
  // Each change is spread over the row as read inside the update, so the tabs overwrite only the
  // fields they name. Progress ends at 0.5 because one store runs its calls for a row in order.
  await Promise.all([
    store.apply({ ...upload, transfer: { progress: 0.25 } }),
    otherTab.apply({ ...upload, transfer: { status: 'paused' } }),
    store.apply({ ...upload, transfer: { progress: 0.5 } }),
    otherTab.apply({ ...upload, transfer: { pinned: true } }),
  ]);
  expect(await store.getTransfer('scan', 'upload')).toMatchObject({
    status: 'paused',
    progress: 0.5,
    pinned: true,
    collection: 'patient_document',
  });
});

it('gives a change the row as another tab has just written it', async () => {
  const otherTab = openStore();
  await store.apply({ ...upload, transfer: { status: 'processing' } });
  // Not awaited, so that this write is still under way when the other store's change is asked for.
  const paused = otherTab.apply({ ...upload, transfer: { status: 'paused' } });
  const listener = vi.fn();
  store.watch(listener);
  const ended = store.apply({
    ...upload,
    // Gets the paused row, not the processing one this store wrote last, and so cancels. The file
    // patch has to be dropped along with it.
    transfer: (row) => (row?.status === 'processing' ? { status: 'succeeded' } : null),
    file: { sizeBytes: 9 },
  });
  await paused;
  expect(await ended).toBeNull();
  // The other tab's write doesn't count here either: a store calls only its own listeners.
  expect(listener).not.toHaveBeenCalled();
  expect(gateway.applyFilePatch).not.toHaveBeenCalled();
  expect(await store.apply({ ...upload, transfer: (row) => ({ numRetries: (row?.numRetries ?? 0) + 1 }) })).toEqual(
    await store.getTransfer('scan', 'upload'),
  );
});

it('does not bring a discarded transfer back by its late progress', async () => {
  await store.apply({ ...upload, transfer: { status: 'processing' } });
  // Called before `remove`, so it still finds the row, which is then deleted. The 0.75 below finds
  // no row and names no status, and therefore begins none.
  const late = store.apply({ ...upload, transfer: { progress: 0.5 } });
  await Promise.all([late, store.remove('scan', 'upload')]);
  await store.apply({ ...upload, transfer: { progress: 0.75 } });
  expect(await store.listAll()).toEqual([]);
});

it('rejects only the call whose write has failed, and goes on with the next', async () => {
  // The row is stored before it is reflected, so the failing call leaves a queued row behind. The
  // next call then sees a change from queued to processing.
  gateway.reflectTransfer.mockRejectedValueOnce(new Error('closed'));
  const failing = store.apply({ ...upload, transfer: { status: 'queued' } });
  const next = store.apply({ ...upload, transfer: { status: 'processing' } });
  await expect(failing).rejects.toThrow('closed');
  await next;
  expect(await store.getTransfer('scan', 'upload')).toMatchObject({ status: 'processing' });
});

it('lists rows by their status, without the flags of paused directions', async () => {
  const statuses = ['queued', 'processing', 'succeeded', 'failed', 'skipped', 'paused'] as const;
  for (const status of statuses)
    await store.apply({ fileId: status, kind: 'download', transfer: { status, nextEligibleAt: 9e15 } });
  await store.setKindPaused('download', true);
  await store.setKindPaused('upload', true);
  // The order is that of the store's own list of kinds, not the order in which they were paused.
  expect(await store.getPausedKinds()).toEqual(['upload', 'download']);
  await store.setKindPaused('download', false);
  expect(await store.getPausedKinds()).toEqual(['upload']);
  const idsOf = (rows: { fileId: string }[]) => rows.map(({ fileId }) => fileId);
  // The upload flag is still set and lies in the same text store; `getAll` drops it by its key
  // prefix.
  expect(idsOf(await store.listAll())).toEqual(statuses);
  // Pending goes by status alone, so the far-off `nextEligibleAt` hides nothing.
  expect(idsOf(await store.listPending())).toEqual(['queued', 'failed', 'skipped', 'paused']);
  expect(idsOf(await store.listByStatus('failed'))).toEqual(['failed']);
});

it('calls listeners after each change until they unsubscribe', async () => {
  const listener = vi.fn();
  const leave = store.watch(listener);
  await store.apply({ ...upload, transfer: { status: 'queued' } });
  await store.remove('scan', 'upload');
  await store.setKindPaused('upload', true);
  store.notifyExternalChange();
  expect(listener).toHaveBeenCalledTimes(4);
  leave();
  store.notifyExternalChange();
  expect(listener).toHaveBeenCalledTimes(4);
});
