import { type Observable, observable } from '@legendapp/state';
import { type TransferRecord, TransferStatus } from './vocabulary';

/** What a screen shows of a transfer while the engine works on it. */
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

const viewsWith = (state: EngineState, status: TransferStatus) =>
  Object.values(state.transfers.get()).filter((view) => view.status === status);

export const countByStatus = (state: EngineState, status: TransferStatus) => viewsWith(state, status).length;

export const activeTransfers = (state: EngineState) => viewsWith(state, TransferStatus.Processing);
