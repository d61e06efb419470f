import { createLogger } from '#/library/logging/createLogger';
import type { CollectionRegistry } from '../CollectionRegistry';
import { type EngineState, hideTransfer, showTransfer } from '../engineState';
import type { PersistentTransferStore } from '../store/PersistentTransferStore';
import { isWanted, park, queueAgain, transferKey } from '../transferRules';
import { PARKED_FOREVER, type TransferKind, type TransferRecord, TransferStatus, Urgency } from '../vocabulary';
import type { EngineEnvironment } from './engineEnvironment';
import { FileLock } from './FileLock';
import { canBegin, RunningJob } from './RunningJob';
import { compareJobs, type TransferJob } from './TransferJob';

const logger = createLogger('files');

/** The longest that a timer can wait. */
const LONGEST_TIMER_MS = 2 ** 31 - 1;

export type SchedulerOptions = {
  registry: CollectionRegistry;
  store: PersistentTransferStore;
  state: EngineState;
  clock: () => number;
  /** How many transfers run at the same time. */
  maxConcurrency: number | (() => number);
  /** The least time between two writes of one transfer's progress. */
  progressPersistMs: number;
  environment: EngineEnvironment;
  /** Whether a transfer that waits for its time begins by itself. */
  enableWakeTimer: boolean;
};

const keyOf = ({ fileId, kind }: Pick<TransferRecord, 'fileId' | 'kind'>) => transferKey(fileId, kind);

/** Runs the store's transfers: a few at a time, one for each file, and first those for which somebody waits. */
export class Scheduler {
  private readonly queue = new Map<string, TransferJob>();
  private readonly active = new Map<string, RunningJob>();
  private readonly locks = new FileLock();
  private seq = 0;
  private running = false;
  private unwatch: (() => void) | null = null;
  private wake: ReturnType<typeof setTimeout> | undefined;
  /** Resolves when all attempts so far have ended. */
  private idle: Promise<unknown> = Promise.resolve();
  private lastRefill: Promise<void> = Promise.resolve();
  private nextRefill: Promise<void> | null = null;

  constructor(
    private readonly options: SchedulerOptions,
    private readonly onFileGone: (fileId: string, kind: TransferKind) => Promise<void>,
  ) {}

  async start() {
    if (this.running) return;
    this.running = true;
    await this.idle;
    await this.reconcile();
    if (!this.running) return;
    this.unwatch ??= this.options.store.watch(() => void this.refill());
    await this.refill();
  }

  /** Resolves when the attempts have ended. Their rows stay "processing", and the next start takes them up. */
  async stop() {
    this.running = false;
    this.unwatch?.();
    this.unwatch = null;
    clearTimeout(this.wake);
    this.queue.clear();
    for (const attempt of this.active.values()) attempt.cancel();
    await this.idle;
  }

  get activeCount() {
    return this.active.size;
  }

  /** Ends the jobs of transfers that another tab has paused, cancelled or discarded. */
  async revalidate() {
    const keys = [...this.queue.keys(), ...this.active.keys()];
    if (!keys.length) return;
    const wanted = new Set((await this.options.store.listAll()).filter(isWanted).map(keyOf));
    for (const key of keys) if (!wanted.has(key)) this.drop(key);
  }

  /** Takes up what was running when the application ended. */
  async reconcile() {
    const { store, clock } = this.options;
    const pausedKinds = await store.getPausedKinds();
    const now = clock();
    for (const { fileId, kind } of await store.listByStatus(TransferStatus.Processing)) {
      const next = pausedKinds.includes(kind) ? park(TransferStatus.Paused, now) : queueAgain(now);
      const isLeftOver = (row: TransferRecord | null) =>
        row?.status === TransferStatus.Processing && !this.active.has(keyOf(row));
      await store.apply({ fileId, kind, transfer: (row) => (isLeftOver(row) ? next : null) });
    }
  }

  /** Removes a transfer from the queue, or ends its attempt. The caller changes its row. */
  drop(key: string) {
    this.queue.delete(key);
    this.active.get(key)?.cancel();
    hideTransfer(this.options.state, key);
  }

  /** Starts transfers whose time has come. Calls while the rows are being read are coalesced into one more reading. */
  refill(): Promise<void> {
    this.nextRefill ??= this.lastRefill.then(() => {
      this.nextRefill = null;
      this.lastRefill = this.takeUpRows().catch((error) => logger.warn('Transfers cannot be read', error));
      return this.lastRefill;
    });
    return this.nextRefill;
  }

  private async takeUpRows() {
    if (!this.running) return;
    const rows = await this.options.store.listAll();
    if (!this.running) return;
    const now = this.options.clock();
    for (const row of rows) this.takeUp(row, now);
    this.pump();
    this.scheduleWake(rows, now);
  }

  private takeUp(row: TransferRecord, now: number) {
    const key = keyOf(row);
    const urgency = row.isExplicitlyRequested ? Urgency.Immediate : row.urgency;
    const known = this.queue.get(key) ?? this.active.get(key)?.job;
    if (known) {
      known.urgency = urgency;
      return;
    }
    const { fileId, kind, collection: id } = row;
    const collection = this.options.registry.tryGet(id);
    if (!collection || !canBegin(row, now, collection.retention)) return;
    this.queue.set(key, {
      fileId,
      kind,
      collection: id,
      urgency,
      priority: collection.defaultPriority,
      seq: this.seq++,
    });
    showTransfer(this.options.state, row);
  }

  private pump() {
    const { maxConcurrency, state } = this.options;
    if (!this.running || state.paused.peek()) return;
    const limit = Math.max(1, Math.floor(typeof maxConcurrency === 'function' ? maxConcurrency() : maxConcurrency));
    const ready = [...this.queue.values()].filter((job) => this.canRun(job)).sort(compareJobs);
    for (const job of ready) {
      if (this.active.size >= limit) return this.makeRoom(ready);
      const release = this.locks.tryAcquire(job.fileId);
      if (release) this.begin(job, release);
    }
  }

  private canRun({ urgency }: TransferJob) {
    const { environment } = this.options;
    if (!environment.online()) return false;
    return urgency === Urgency.Immediate || !(environment.dataSaver() || environment.lowBattery());
  }

  /** Interrupts the newest background transfer for one that somebody waits for, unless a place is about to be free. */
  private makeRoom(ready: readonly TransferJob[]) {
    const attempts = [...this.active.values()];
    const isWaiting = (job: TransferJob) => job.urgency === Urgency.Immediate && !this.locks.isLocked(job.fileId);
    if (ready.filter(isWaiting).length <= attempts.filter((attempt) => attempt.isStopped).length) return;
    attempts
      .filter(({ job, isStopped }) => job.urgency === Urgency.Delayed && !isStopped)
      .sort((a, b) => compareJobs(a.job, b.job))
      .at(-1)
      ?.preempt();
  }

  private begin(job: TransferJob, release: () => void) {
    const collection = this.options.registry.get(job.collection);
    const attempt = new RunningJob(job, collection, this.options, () => this.onFileGone(job.fileId, job.kind));
    this.queue.delete(keyOf(job));
    this.active.set(keyOf(job), attempt);
    this.idle = Promise.all([this.idle, this.conduct(attempt, release)]);
  }

  private async conduct(attempt: RunningJob, release: () => void) {
    const isRecorded = await attempt.run().then(
      () => true,
      (error) => {
        logger.warn('The outcome of a transfer could not be recorded', error);
        return false;
      },
    );
    release();
    this.active.delete(keyOf(attempt.job));
    // If nothing can be written, a refill would start the same transfer again and again.
    if (isRecorded) void this.refill();
    else this.pump();
  }

  private scheduleWake(rows: readonly TransferRecord[], now: number) {
    if (!this.options.enableWakeTimer) return;
    const times = rows.map((row) => row.nextEligibleAt ?? 0).filter((time) => time > now && time < PARKED_FOREVER);
    if (!times.length) return;
    clearTimeout(this.wake);
    this.wake = setTimeout(() => void this.refill(), Math.min(LONGEST_TIMER_MS, Math.min(...times) - now));
  }
}
