import { createLogger } from '#/library/logging/createLogger';
import { diedOfOutage } from '../diedOfOutage';
import { createEngineState, type EngineState } from '../engineState';
import { isDead, isWanted, newTransfer, park, queueAgain, transferKey } from '../transferRules';
import { type TransferKind, type TransferRecord, TransferStatus, Urgency } from '../vocabulary';
import { defaultEnvironment } from './engineEnvironment';
import { Scheduler, type SchedulerOptions } from './Scheduler';

const logger = createLogger('files');

const MOST_PAUSE_ROUNDS = 20;

export type CoordinatorOptions = Pick<SchedulerOptions, 'registry' | 'store'> &
  Partial<SchedulerOptions> & {
    /** Called when a transfer is forgotten, since its file is gone or somebody has discarded it. */
    onOrphanPurged?: (fileId: string, kind: TransferKind, collection: string) => void | Promise<void>;
  };

type Order = Pick<TransferRecord, 'fileId' | 'collection' | 'kind'> & { pinned?: boolean };

/** Queues a transfer, unless it is running or has succeeded. */
const goOn = (row: TransferRecord, now: number) =>
  row.status === TransferStatus.Succeeded || row.status === TransferStatus.Processing
    ? { updatedAt: now }
    : queueAgain(now);

/**
 * All that can be asked of transfers. Each request is a change of rows in the store, which any tab of a browser may
 * make; the one that has called `start` acts on them.
 */
export class Coordinator {
  readonly state: EngineState;
  private readonly options;
  private readonly scheduler: Scheduler;

  constructor(options: CoordinatorOptions) {
    this.options = {
      clock: Date.now,
      maxConcurrency: 3,
      progressPersistMs: 300,
      environment: defaultEnvironment,
      enableWakeTimer: true,
      state: createEngineState(),
      ...options,
    };
    this.state = this.options.state;
    this.scheduler = new Scheduler(this.options, (fileId, kind) => this.discard(fileId, kind));
  }

  start() {
    return this.scheduler.start();
  }

  /** Resolves when the attempts have ended. */
  stop() {
    return this.scheduler.stop();
  }

  /** Starts no further attempts. Running ones go on. */
  pause() {
    this.state.paused.set(true);
  }

  resume() {
    this.state.paused.set(false);
    void this.scheduler.refill();
  }

  get activeCount() {
    return this.scheduler.activeCount;
  }

  get isPaused() {
    return this.state.paused.peek();
  }

  async pauseKind(kind: TransferKind) {
    const { registry, store } = this.options;
    await store.setKindPaused(kind, true);
    const isPausable = (row: TransferRecord) => {
      const retention = registry.tryGet(row.collection)?.retention;
      const isOver = retention && isDead(row, retention) && !diedOfOutage(row);
      return row.kind === kind && isWanted(row) && !isOver;
    };
    // Further transfers may be added while these are being paused.
    for (let round = 0; round < MOST_PAUSE_ROUNDS; round++) {
      const rows = (await store.listAll()).filter(isPausable);
      if (!rows.length) return;
      for (const { fileId } of rows) await this.pauseTransfer(fileId, kind);
    }
  }

  /** Also resumes what was paused one by one, but nothing that was cancelled. */
  async resumeKind(kind: TransferKind) {
    const { store } = this.options;
    await store.setKindPaused(kind, false);
    for (const row of await store.listByStatus(TransferStatus.Paused)) {
      if (row.kind === kind) await this.resumeTransfer(row.fileId, kind);
    }
    await this.tick();
  }

  /** Adds a transfer as background work, which waits while its direction is paused. */
  async enqueue({ urgency, ...order }: Order & { urgency?: Urgency }) {
    const isPaused = (await this.options.store.getPausedKinds()).includes(order.kind);
    await this.place(order, (row, now) =>
      row.status === TransferStatus.Succeeded
        ? null
        : { ...(isPaused ? park(TransferStatus.Paused, now) : goOn(row, now)), urgency: urgency ?? row.urgency },
    );
  }

  /** Adds a transfer for which somebody waits: it runs before background work, also while its direction is paused. */
  async request(order: Order) {
    const { pinned } = order;
    await this.place(order, (row, now) =>
      row.status === TransferStatus.Succeeded && !pinned
        ? null
        : {
            ...goOn(row, now),
            urgency: Urgency.Immediate,
            isExplicitlyRequested: true,
            pinned: pinned ?? row.pinned,
          },
    );
  }

  cancel(fileId: string, kind: TransferKind) {
    return this.park(fileId, kind, TransferStatus.Skipped);
  }

  /** Forgets the transfer. What becomes of the file's bytes is up to `onOrphanPurged`. */
  async discard(fileId: string, kind: TransferKind) {
    const { store, onOrphanPurged } = this.options;
    const row = await store.getTransfer(fileId, kind);
    await store.remove(fileId, kind);
    this.scheduler.drop(transferKey(fileId, kind));
    if (!row) return;
    try {
      await onOrphanPurged?.(fileId, kind, row.collection);
    } catch (error) {
      logger.warn('What a discarded transfer leaves could not be removed', error);
    }
  }

  pauseTransfer(fileId: string, kind: TransferKind) {
    return this.park(fileId, kind, TransferStatus.Paused);
  }

  /** Also brings back what was cancelled, and gives a dead transfer one more attempt. */
  async resumeTransfer(fileId: string, kind: TransferKind) {
    const now = this.options.clock();
    await this.options.store.apply({ fileId, kind, transfer: (row) => row && goOn(row, now) });
    await this.scheduler.refill();
  }

  /** Reads all rows again. To be called when the network is back, or another tab has changed rows. */
  async tick() {
    await this.revalidate();
    await this.scheduler.refill();
  }

  revalidate() {
    return this.scheduler.revalidate();
  }

  reconcile() {
    return this.scheduler.reconcile();
  }

  /** Writes what `change` makes of the transfer, which is a new one where there is none yet. */
  private async place(
    { fileId, collection, kind, pinned }: Order,
    change: (row: TransferRecord, now: number) => Partial<TransferRecord> | null,
  ) {
    const { registry, store, clock } = this.options;
    const { retention, defaultUrgency: urgency } = registry.get(collection);
    const now = clock();
    const transfer = (row: TransferRecord | null) => {
      // Only an explicit retry revives a dead transfer.
      if (row && isDead(row, retention)) return pinned && !row.pinned ? { pinned, updatedAt: now } : null;
      const base =
        row ??
        newTransfer({
          fileId,
          collection,
          kind,
          urgency,
          pinned: pinned ?? retention.pinnedByDefault,
          isExplicitlyRequested: false,
          sessionId: null,
          now,
        });
      const changes = change(base, now);
      return changes && { ...base, ...changes };
    };
    await store.apply({ fileId, kind, transfer });
    await this.scheduler.refill();
  }

  /** The row is written first: whatever a running attempt still tries to record then finds it parked. */
  private async park(fileId: string, kind: TransferKind, status: 'skipped' | 'paused') {
    const now = this.options.clock();
    const transfer = (row: TransferRecord | null) =>
      row && row.status !== TransferStatus.Succeeded ? park(status, now) : null;
    await this.options.store.apply({ fileId, kind, transfer });
    this.scheduler.drop(transferKey(fileId, kind));
  }
}
