import { throwIfAborted } from '#/utils/inSteps';
import type { CollectionConfig } from '../CollectionConfig';
import { classifyStorageError } from '../classifyStorageError';
import { type EngineState, hideTransfer, showProgress, showTransfer } from '../engineState';
import { Downloader } from '../pipeline/Downloader';
import { type RunResult, Uploader } from '../pipeline/Uploader';
import type { PersistentTransferStore } from '../store/PersistentTransferStore';
import {
  isEligible,
  isParked,
  markProcessing,
  queueAgain,
  type RetentionPolicy,
  reduceOutcome,
  transferKey,
} from '../transferRules';
import { type FileRecord, TransferKind, type TransferRecord, TransferStatus } from '../vocabulary';
import type { TransferJob } from './TransferJob';

type Surroundings = {
  store: PersistentTransferStore;
  state: EngineState;
  clock: () => number;
  progressPersistMs: number;
};

/** A "processing" row without a running attempt may begin, too: the end of its last attempt could not be recorded. */
export const canBegin = (row: TransferRecord, now: number, policy: RetentionPolicy) =>
  row.status === TransferStatus.Processing || isEligible(row, now, policy);

/** One attempt at a transfer: takes its row, moves the file, and records what came of it. */
export class RunningJob {
  private readonly controller = new AbortController();
  private stopped: 'preempted' | 'cancelled' | null = null;

  constructor(
    readonly job: TransferJob,
    private readonly collection: CollectionConfig,
    private readonly surroundings: Surroundings,
    private readonly onFileGone: () => Promise<void>,
  ) {}

  get isStopped() {
    return this.stopped !== null;
  }

  /** Makes room for a transfer that somebody waits for. This one is queued again, and the attempt doesn't count. */
  preempt() {
    this.stopped = 'preempted';
    this.controller.abort();
  }

  /** Ends the attempt, which then records nothing: the row already says what should become of the transfer. */
  cancel() {
    this.stopped = 'cancelled';
    this.controller.abort();
  }

  /** Rejects when the outcome could not be recorded. */
  async run() {
    try {
      await this.attempt();
    } catch (error) {
      if (this.stopped === 'cancelled') return;
      if (this.stopped === 'preempted') await this.requeue();
      else await this.finish({ outcome: 'failed', error: classifyStorageError(error), filePatch: {} });
    }
  }

  private async attempt() {
    const { job, collection, surroundings } = this;
    const { signal } = this.controller;
    const now = surroundings.clock();
    const isTaken = await this.record((row) =>
      canBegin(row, now, collection.retention) ? markProcessing(row, now) : null,
    );
    if (!isTaken) return hideTransfer(surroundings.state, transferKey(job.fileId, job.kind));
    const file = await surroundings.store.getFile(job.fileId);
    throwIfAborted(signal);
    if (!file) return this.onFileGone();
    if (job.kind === TransferKind.Download && (await collection.cache?.isFresh(file))) {
      return this.finish({ outcome: 'success', filePatch: {} });
    }
    const result = await this.move(file);
    // Of an interrupted attempt only a success counts, and only where the transfer is still wanted.
    if (result.outcome !== 'success' || this.stopped === 'cancelled') throwIfAborted(signal);
    if (job.kind === TransferKind.Upload && result.outcome === 'success') await collection.cache?.onUploaded(file);
    await this.finish(result);
  }

  private async move(file: FileRecord): Promise<RunResult> {
    const { job, collection } = this;
    const { signal } = this.controller;
    const isUpload = job.kind === TransferKind.Upload;
    const source = (isUpload && (await collection.openSource?.(file))) || null;
    throwIfAborted(signal);
    const worker = isUpload ? new Uploader(collection) : new Downloader(collection);
    return worker.execute({ file, source, signal, onProgress: this.createProgressListener() });
  }

  private createProgressListener() {
    const { store, state, clock, progressPersistMs } = this.surroundings;
    const { fileId, kind } = this.job;
    let savedAt = Number.NEGATIVE_INFINITY;
    return (progress: number | null) => {
      if (this.isStopped) return;
      showProgress(state, transferKey(fileId, kind), progress);
      const now = clock();
      if (now - savedAt < progressPersistMs) return;
      savedAt = now;
      const transfer = (row: TransferRecord | null) =>
        row?.status === TransferStatus.Processing ? { progress, updatedAt: now } : null;
      // Progress that can't be saved is no reason to end the transfer.
      store.apply({ fileId, kind, transfer }).catch(() => {});
    };
  }

  private async finish({ outcome, error, filePatch }: RunResult) {
    const now = this.surroundings.clock();
    const policy = this.collection.retention;
    const file = Object.keys(filePatch).length ? filePatch : undefined;
    await this.record((row) => reduceOutcome(row, outcome, { now, policy, error }), file);
  }

  private async requeue() {
    const now = this.surroundings.clock();
    await this.record((row) => (row.status === TransferStatus.Processing ? queueAgain(now) : null));
  }

  /** A transfer that was paused, cancelled or discarded meanwhile, perhaps in another tab, stays what it is. */
  private async record(change: (row: TransferRecord) => Partial<TransferRecord> | null, file?: Partial<FileRecord>) {
    const { fileId, kind } = this.job;
    const row = await this.surroundings.store.apply({
      fileId,
      kind,
      transfer: (row) => (row && !isParked(row) && this.stopped !== 'cancelled' ? change(row) : null),
      file,
    });
    if (row && this.stopped !== 'cancelled') showTransfer(this.surroundings.state, row);
    return row !== null;
  }
}
