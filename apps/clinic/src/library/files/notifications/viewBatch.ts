/*
 * Keeps track of a group of files across successive lists of transfers. `extendBatch` adds what is
 * in flight and drops nothing, so the result of one call has to be passed to the next; `viewBatch`
 * then compares the batch with the current list to tell how far it has come.
 */
import { type ListedTransfer, type TransferKind, TransferStatus } from '../vocabulary';
import { isInFlight } from './isInFlight';

/** The files that people see as one task: all that were added while others were still being transferred. */
export type Batch = ReadonlySet<string>;
export type BatchView = { total: number; remaining: number; failed: number; paused: number; fraction: number };

/**
 * A file that is transferred again counts once, as the ids form a set. The given batch is left
 * unchanged.
 */
export const extendBatch = (batch: Batch, transfers: readonly ListedTransfer[], kind: TransferKind): Batch =>
  new Set([...batch, ...transfers.filter((transfer) => isInFlight(transfer, kind)).map(({ fileId }) => fileId)]);

export const viewBatch = (batch: Batch, transfers: readonly ListedTransfer[], kind: TransferKind): BatchView => {
  const byFile = new Map(
    transfers.flatMap((transfer) => (transfer.kind === kind ? [[transfer.fileId, transfer]] : [])),
  );
  const view = { total: batch.size, remaining: 0, failed: 0, paused: 0 };
  let done = 0;
  // Files that have left the list count as done without failure. Paused ones add nothing to `done`
  // but stay in the total: one finished, one failed, one halfway and one paused give (1 + 1 + 0.5
  // + 0) / 4 = 0.625.
  for (const fileId of batch) {
    const transfer = byFile.get(fileId);
    if (transfer && isInFlight(transfer, kind)) {
      view.remaining += 1;
      done += Math.min(1, Math.max(0, transfer.progress ?? 0));
    } else if (transfer?.deadLettered || transfer?.status === TransferStatus.Failed) {
      view.failed += 1;
      done += 1;
    } else if (transfer?.status === TransferStatus.Paused) view.paused += 1;
    else done += 1;
  }
  // An empty batch would otherwise give 0 / 0, which is NaN.
  return { ...view, fraction: batch.size ? done / batch.size : 0 };
};
