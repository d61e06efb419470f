/*
 * Holds what screens observe of the transfer engine: whether it is paused, its transfers and the
 * storage used. Transfers are copied in from their records, field by field, under a key made of
 * file and kind, so an upload and a download of the same file don't overwrite each other.
 */
import { type Observable, observable } from '@legendapp/state';
import { transferKey } from './transferRules';
import { type TransferRecord, TransferStatus } from './vocabulary';

/** The part of a transfer that screens show while the engine works on it. */
export type TransferView = Pick<
  TransferRecord,
  'fileId' | 'kind' | 'collection' | 'status' | 'progress' | 'error' | 'urgency'
>;

export type EngineState = Observable<{
  paused: boolean;
  /** By `transferKey`. */
  transfers: Record<string, TransferView>;
  quota: { usedBytes: number; totalBytes: number | null };
}>;

export const createEngineState = (): EngineState =>
  observable({
    paused: false,
    transfers: {} as Record<string, TransferView>,
    quota: { usedBytes: 0, totalBytes: null as number | null },
  });

/**
 * Reads with `get`, so an observer that calls this runs again when transfers change.
 */
const viewsWith = (state: EngineState, status: TransferStatus) =>
  Object.values(state.transfers.get()).filter((view) => view.status === status);

export const countByStatus = (state: EngineState, status: TransferStatus) => viewsWith(state, status).length;

export const activeTransfers = (state: EngineState) => viewsWith(state, TransferStatus.Processing);

export const showTransfer = (
  state: EngineState,
  { fileId, kind, collection, status, progress, error, urgency }: TransferRecord,
) => state.transfers[transferKey(fileId, kind)]?.set({ fileId, kind, collection, status, progress, error, urgency });

export const hideTransfer = (state: EngineState, key: string) => state.transfers[key]?.delete();

/** Late progress of a transfer that has ended or isn't shown is ignored. */
export const showProgress = (state: EngineState, key: string, progress: number | null) => {
  // `peek` reads without subscribing the caller. The check also keeps progress from creating a
  // view that has nothing but progress under a key that was removed.
  const view$ = state.transfers[key];
  if (view$?.peek()?.status === TransferStatus.Processing) view$.progress.set(progress);
};
