import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { pause } from '#/utils/pause';
import { attDebug, isAttachmentsDebugEnabled } from './attDebug';
import { createEngineEventBus, type EngineEventBus } from './cache/createEngineEventBus';
import type { CacheUsage } from './cache/summarizeCache';
import type { Coordinator } from './coordinator/Coordinator';
import { diedOfOutage } from './diedOfOutage';
import type { PersistentTransferStore } from './store/PersistentTransferStore';
import { traceTransfers } from './traceTransfers';
import { isParked, park, queueAgain } from './transferRules';
import {
  type ListedTransfer,
  PARKED_FOREVER,
  TransferErrorCode,
  TransferKind,
  type TransferRecord,
  TransferStatus,
} from './vocabulary';

/** A file whose bytes are on this device. */
export type CachedFileEntry = {
  fileId: string;
  collection: string;
  bytes: number;
  /** The server doesn't have the file yet, or it is being transferred. */
  pending: boolean;
  pinned: boolean;
};

export type DocumentsEngineApiOptions = {
  coordinator: Coordinator;
  store: PersistentTransferStore;
  /** Null for a file that the clinic doesn't have. */
  collectionOf: (fileId: string) => Promise<string | null>;
  /** Null for an unknown collection. */
  maxRetriesFor: (collection: string) => number | null;
  stageUpload: (fileId: string, source: string, collection: string) => Promise<void>;
  readCachedBytes: (fileId: string) => Promise<Uint8Array>;
  cachedUri: (fileId: string) => Promise<string | null>;
  viewerPins?: { acquire: (fileId: string) => () => void };
  now?: () => number;
  events?: EngineEventBus;
  isUploadConfirmed?: (fileId: string) => Promise<boolean>;
  hasStagedBytes?: (fileId: string) => Promise<boolean>;
  /** The ids of files that the server lacks, and this device may have: they were added here, or fetched. */
  listUnfinishedUploads?: () => Promise<string[]>;
  freeSpace?: () => Promise<number | null>;
  cacheUsage?: () => Promise<CacheUsage>;
  listCachedFiles?: () => Promise<CachedFileEntry[]>;
  evictCache?: (request: { fileIds: readonly string[] }) => Promise<{ freedBytes: number; evictedFiles: number }>;
  /** Removes all that the device has of a file. */
  removeBytes?: (fileId: string) => Promise<void>;
};

const { Upload, Download } = TransferKind;

const WAIT_MS = 120_000;
const POLL_MS = 150;
/** A transfer counts as moving for so long after its last progress: on a slow line, phones report it only rarely. */
const STILL_MOVING_MS = 30_000;

/** After so many failed attempts, nobody has to wait any more. One may fail by chance, as when a phone has woken up. */
const ATTEMPTS_IN_VAIN = 2;

/**
 * How long this device keeps the bytes of what it has sent: by then, the server's copy of the next night has them. From
 * an older copy, the server would come back without them.
 */
const KEPT_AFTER_SENDING_MS = 2 * DAY_MS;
/** The rows follow a finished upload at once. If they say later that the server lacks the file, it has lost it. */
const ROWS_FOLLOW_WITHIN_MS = MINUTE_MS;

/** Answers of the server that a retry wouldn't change. */
const REFUSALS: readonly unknown[] = [TransferErrorCode.Denied, TransferErrorCode.NotFound];

const isAwaitingUpload = (row: TransferRecord) =>
  row.kind === Download &&
  row.status === TransferStatus.Skipped &&
  row.nextEligibleAt === PARKED_FOREVER &&
  row.errorCode === TransferErrorCode.AwaitingUpload;

/** Whether a transfer waits for its next attempt since the server didn't answer. */
const isHeldUp = ({ status, errorCode }: TransferRecord) =>
  status === TransferStatus.Queued && errorCode === TransferErrorCode.Network;

/** Runs a check on a file; `fallback` is the result where the check is missing or fails. */
const checkFile = async (
  check: ((fileId: string) => Promise<boolean>) | undefined,
  fileId: string,
  fallback: boolean,
): Promise<boolean> => (check ? check(fileId).catch(() => fallback) : fallback);

/** Runs `step` for all items, also after it has failed for one. */
const forEach = async <T>(
  list: () => Promise<readonly T[]>,
  step: (item: T) => Promise<unknown>,
  { atOnce = 1 }: { atOnce?: number } = {},
) => {
  const items = await list().catch(() => []);
  for (let at = 0; at < items.length; at += atOnce) {
    await Promise.all(items.slice(at, at + atOnce).map((item) => step(item).catch(() => {})));
  }
};

/** Each start asks the database about every transfer. One after the other, a thousand would take seconds. */
const SWEPT_AT_ONCE = 50;

/** The documents engine's interface for screens and services. */
export const createDocumentsEngineApi = (options: DocumentsEngineApiOptions) => {
  const { coordinator, store, collectionOf, isUploadConfirmed, hasStagedBytes, now = Date.now } = options;

  const collectionFor = async (fileId: string) => {
    const collection = await collectionOf(fileId);
    if (!collection) throw new Error(`[attachments] unknown collection for file ${fileId}`);
    return collection;
  };

  const isDeadLettered = ({ status, collection, numRetries }: TransferRecord) =>
    status === TransferStatus.Failed && numRetries >= (options.maxRetriesFor(collection) ?? 0);

  /** Queues a transfer with all its attempts. */
  const startOver = () => ({ ...queueAgain(now()), error: null, errorCode: null, numRetries: 0 });

  const listTransfers = async (): Promise<ListedTransfer[]> =>
    (await store.listAll()).map((row) => ({ ...row, deadLettered: isDeadLettered(row) && !diedOfOutage(row) }));

  const retryTransfer = async (fileId: string, kind: TransferKind) => {
    const collection = (await store.getTransfer(fileId, kind))?.collection ?? (await collectionFor(fileId));
    await store.apply({ fileId, kind, transfer: { collection, ...startOver() } });
    await coordinator.tick();
  };

  /** An upload is only paused: nobody else may have the photo. */
  const cancelTransfer = (fileId: string, kind: TransferKind) =>
    kind === Upload ? coordinator.pauseTransfer(fileId, kind) : coordinator.cancel(fileId, kind);

  /** Pauses uploads that earlier versions have parked forever, so that they can be resumed. */
  const pauseParkedUploads = () =>
    forEach(store.listAll, async (row) => {
      if (row.kind === Upload && row.status === TransferStatus.Skipped && isParked(row))
        await cancelTransfer(row.fileId, row.kind);
    });

  /** Parks the download of a file that is still on another device. */
  const parkUntilUploadConfirmed = async (fileId: string, pin?: { pinned: true }) => {
    const collection = await collectionOf(fileId);
    if (!collection) return attDebug('deferred-download', 'cannot park — unknown collection', { fileId });
    const errorCode = TransferErrorCode.AwaitingUpload;
    const transfer = { ...park(TransferStatus.Skipped, now()), collection, errorCode, numRetries: 0, ...pin };
    await store.apply({ fileId, kind: Download, transfer });
    attDebug('deferred-download', 'parked until upload confirms', { fileId });
  };

  const requestDownload = async (fileId: string) => {
    if (!(await checkFile(isUploadConfirmed, fileId, true))) return parkUntilUploadConfirmed(fileId);
    await coordinator.request({ fileId, collection: await collectionFor(fileId), kind: Download });
  };

  const waitFor = async (fileId: string, kind: TransferKind, limitMs: number, isUserWaiting: boolean) => {
    const deadline = now() + limitMs;
    let progress: number | null = null;
    let movedAt = Number.NEGATIVE_INFINITY;
    for (;;) {
      const row = await store.getTransfer(fileId, kind);
      if (row?.status === TransferStatus.Succeeded || row?.status === TransferStatus.Failed) return row;
      if (isUserWaiting && row && isHeldUp(row) && row.numRetries >= ATTEMPTS_IN_VAIN) return row;
      const time = now();
      if (row && row.progress !== progress) movedAt = time;
      progress = row?.progress ?? null;
      if (time > deadline && !(isUserWaiting && time - movedAt < STILL_MOVING_MS)) return row;
      await pause(POLL_MS);
    }
  };

  /** Removes transfers that have nothing to do any more, or never will. */
  const sweepImpossibleTransfers = () =>
    forEach(
      store.listAll,
      async (row) => {
        const { fileId, kind, status, updatedAt } = row;
        if (kind === Download && (row.pinned || isAwaitingUpload(row))) return;
        if (kind === Upload && status === TransferStatus.Succeeded && now() - updatedAt < KEPT_AFTER_SENDING_MS) return;
        const isPossible =
          kind === Download
            ? await checkFile(isUploadConfirmed, fileId, true)
            : !(await checkFile(isUploadConfirmed, fileId, false)) && (await checkFile(hasStagedBytes, fileId, true));
        if (!isPossible) await coordinator.discard(fileId, kind);
      },
      { atOnce: SWEPT_AT_ONCE },
    );

  /**
   * Takes up uploads whose transfer was lost, or forgotten while the file's row was away, and those of files that the
   * server has lost since.
   */
  const recoverStalledUploads = () =>
    forEach(options.listUnfinishedUploads ?? (async () => []), async (fileId) => {
      const known = await store.getTransfer(fileId, Upload);
      const isLost = known?.status === TransferStatus.Succeeded && now() - known.updatedAt > ROWS_FOLLOW_WITHIN_MS;
      if (known && !isLost) return;
      if (hasStagedBytes && !(await hasStagedBytes(fileId))) return;
      if (isLost) return retryTransfer(fileId, Upload);
      await coordinator.enqueue({ fileId, collection: await collectionFor(fileId), kind: Upload });
    });

  /** Starts the parked downloads whose files have reached the server meanwhile. */
  const redriveDeferredDownloads = async (): Promise<string[]> => {
    const begun: string[] = [];
    await forEach(store.listAll, async (row) => {
      const { fileId, collection, pinned } = row;
      if (!isAwaitingUpload(row) || !(await checkFile(isUploadConfirmed, fileId, true))) return;
      await coordinator.enqueue({ fileId, collection, kind: Download, pinned });
      begun.push(fileId);
    });
    if (begun.length > 0) attDebug('deferred-download', 're-drove now-confirmed downloads', { fileIds: begun });
    return begun;
  };

  if (isAttachmentsDebugEnabled()) traceTransfers(listTransfers, (listener) => store.watch(listener), now);

  return {
    start: async () => {
      await coordinator.start();
      await pauseParkedUploads();
      await recoverStalledUploads();
      await sweepImpossibleTransfers();
      await redriveDeferredDownloads();
    },
    sweepImpossibleTransfers,
    recoverStalledUploads,
    stageUpload: options.stageUpload,
    readCachedBytes: options.readCachedBytes,
    cachedUri: options.cachedUri,
    enqueueUpload: async (fileId: string) =>
      coordinator.enqueue({ fileId, collection: await collectionFor(fileId), kind: Upload }),
    retryTransfer,
    cancelTransfer,
    retryUpload: (fileId: string) => retryTransfer(fileId, Upload),
    pauseUpload: (fileId: string) => coordinator.pauseTransfer(fileId, Upload),
    listTransfers,
    pauseAll: (kind: TransferKind) => coordinator.pauseKind(kind),
    /** Also retries uploads that were given up: whoever resumes them wants all files to arrive. */
    resumeAll: async (kind: TransferKind) => {
      await coordinator.resumeKind(kind);
      await forEach(listTransfers, async (row) => {
        if (kind === Upload && row.kind === kind && row.deadLettered) await retryTransfer(row.fileId, kind);
      });
    },
    pausedKinds: () => store.getPausedKinds(),
    cancelUpload: (fileId: string) => cancelTransfer(fileId, Upload),
    /** Forgets the upload, and removes the bytes that were staged for it. */
    discardUpload: async (fileId: string) => {
      await coordinator.cancel(fileId, Upload);
      await coordinator.discard(fileId, Upload);
    },
    /** The user has deleted these files: nothing more of them is sent or fetched, and nothing stays on the device. */
    forgetFiles: async (fileIds: readonly string[]) => {
      for (const fileId of fileIds) {
        for (const kind of [Upload, Download]) await coordinator.discard(fileId, kind);
        await options.removeBytes?.(fileId);
      }
    },
    resumeUpload: (fileId: string) => coordinator.resumeTransfer(fileId, Upload),
    requestDownload,

    /**
     * For a file that somebody opens. Resolves when its bytes are on the device, or when they won't be soon, as when
     * the server doesn't answer: `cachedUri` tells which.
     */
    ensureLocalBytes: async (fileId: string) => {
      // The download starts over: with the backoff of former attempts, the user would wait longer each time.
      const revive = (row: TransferRecord | null) =>
        row && (isHeldUp(row) || (isDeadLettered(row) && !REFUSALS.includes(row.errorCode))) ? startOver() : null;
      await store.apply({ fileId, kind: Download, transfer: revive });
      await requestDownload(fileId);
      // The bytes may be here without a download, as of a photo that is still to be uploaded.
      if (await checkFile(hasStagedBytes, fileId, false)) return;
      const row = await waitFor(fileId, Download, WAIT_MS, true);
      if (row?.status !== TransferStatus.Succeeded || (await checkFile(hasStagedBytes, fileId, true))) return;
      await store.apply({ fileId, kind: Download, transfer: startOver() });
      await coordinator.tick();
      await waitFor(fileId, Download, WAIT_MS, true);
    },

    redriveDeferredDownloads,
    /** Pins a file while it is shown, where there are `viewerPins`. Returns a function that ends that. */
    pinForViewing: (fileId: string) => options.viewerPins?.acquire(fileId) ?? (() => {}),

    setKeptOffline: async (fileId: string, isKept: boolean) => {
      const row = await store.getTransfer(fileId, Download);
      if (!isKept) {
        const unpin = (current: TransferRecord | null) =>
          current?.pinned ? { pinned: false, updatedAt: now() } : null;
        await store.apply({ fileId, kind: Download, transfer: unpin });
        return;
      }
      const isThere = await checkFile(isUploadConfirmed, fileId, true);
      if (!row) {
        if (!isThere) return parkUntilUploadConfirmed(fileId, { pinned: true });
        return coordinator.enqueue({ fileId, collection: await collectionFor(fileId), kind: Download, pinned: true });
      }
      const doneOrUnderWay: TransferStatus[] = ['succeeded', 'processing', 'queued'];
      const isToRun = isThere && !doneOrUnderWay.includes(row.status);
      await store.apply({
        fileId,
        kind: Download,
        transfer: { ...(isToRun ? startOver() : { updatedAt: now() }), pinned: true },
      });
      if (isToRun) await coordinator.tick();
    },

    /** Resolves with the transfer once it has succeeded or failed, or as it is after `limitMs`. */
    awaitTransfer: (fileId: string, kind: TransferKind, limitMs = WAIT_MS) => waitFor(fileId, kind, limitMs, false),
    getUploadState: (fileId: string) => store.getTransfer(fileId, Upload),
    getDownloadState: (fileId: string) => store.getTransfer(fileId, Download),
    /** Calls `listener` after each change of a transfer or of a paused direction. Returns a function that ends that. */
    watch: (listener: () => void) => store.watch(listener),
    freeSpaceBytes: async () => options.freeSpace?.().catch(() => null) ?? null,
    getCacheUsage: async () => options.cacheUsage?.().catch(() => null) ?? null,
    listCachedFiles: async () => options.listCachedFiles?.().catch(() => []) ?? [],
    evictCache: async (request: { fileIds: readonly string[] }) =>
      options.evictCache?.(request) ?? { freedBytes: 0, evictedFiles: 0 },
    events: options.events ?? createEngineEventBus(),
    tick: () => coordinator.tick(),
  };
};

export type DocumentsEngineApi = ReturnType<typeof createDocumentsEngineApi>;
