import { MINUTE_MS } from '@quorvelane/domain/durations';
import { APP_COLLECTIONS } from '@quorvelane/domain/fileCollections';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { UserFiles } from '#/device/files/UserFiles';
import type { RunInOneTab } from '#/device/tabs/TabTracker';
import type { BackgroundDownloader, CloudUploader, OngoingNotifications } from '#/device/transfers/Transfers';
import { settleWithin } from '#/utils/settleWithin';
import { createLogger } from '../logging/createLogger';
import { attDebug } from './attDebug';
import { AccessClass, SyncRealm, ThumbnailPolicy } from './CollectionConfig';
import { CollectionRegistry } from './CollectionRegistry';
import { createStoredFiles } from './cache/createStoredFiles';
import { Coordinator } from './coordinator/Coordinator';
import { createDocumentsEngineApi } from './createDocumentsEngineApi';
import { diedOfOutage } from './diedOfOutage';
import type { DownloadsApi } from './downloads/createTrpcDownloadsApi';
import { NativeDownloadPlugin } from './downloads/NativeDownloadPlugin';
import { createFileGateway } from './gateway/createFileGateway';
import { manifestKey } from './manifestKey';
import { createDownloadNotificationBridge } from './notifications/createDownloadNotificationBridge';
import { createTransferFeedbackBridge } from './notifications/createTransferFeedbackBridge';
import { ensureNotificationPermission } from './notifications/ensureNotificationPermission';
import { collectStream } from './pipeline/memorySource';
import { createNativeTransferRowStore } from './store/createNativeTransferRowStore';
import { PersistentTransferStore } from './store/PersistentTransferStore';
import { listFetched } from './transferRules';
import { createNativePartLedger } from './uploads/createNativePartLedger';
import { createNativeUploadSource } from './uploads/createNativeUploadSource';
import type { UploadsApi } from './uploads/createTrpcUploadsApi';
import { NativeS3MultipartUploadPlugin } from './uploads/NativeS3MultipartUploadPlugin';
import { StorageProviderKind, TransferErrorCode, TransferKind, TransferStatus, Urgency } from './vocabulary';

/** What the engine needs of the device, the server and the data system. */
export type DocumentsServices = {
  files: UserFiles;
  uploader: CloudUploader;
  downloader: BackgroundDownloader;
  notifications: OngoingNotifications;
  /** Whether people may pause and resume downloads in the notification. */
  areTransferActionsEnabled(): boolean;
  uploads: UploadsApi;
  downloads: DownloadsApi;
  isOnline(): boolean;
  /** Calls `listener` whenever the network, the session or the sync stream is back. */
  onReturn(listener: () => void, signal: AbortSignal): void;
  /** Calls `listener` after each change of the table `files`. */
  onFilesChange(listener: () => void, signal: AbortSignal): void;
  /** Before the first sync, a missing row doesn't mean that its file is gone. */
  isFirstSyncCompleted(): boolean;
  /** Asks the browser for persistent storage, since there are files that nobody else has. */
  protectChanges(): Promise<void>;
  runInOneTab: RunInOneTab;
};

const MAX_CONCURRENCY = 3;
const RETENTION = { maxRetries: 8, backoffBaseMs: 1000, backoffMaxMs: 15_000 };
/** How long stopping waits for running attempts. They may take much longer, but can write nothing afterwards. */
const LAST_ATTEMPTS_MS = 2000;
/** How often transfers are retried that failed in an outage: no event tells when the storage alone is back. */
const OUTAGE_RETRY_MS = MINUTE_MS;
/** How often one file is sent to see whether a proxy still refuses it. Each time costs a slow line some megabytes. */
const BLOCKED_RETRY_MS = 15 * MINUTE_MS;

const logger = createLogger('Documents');

const storageProvider = { kind: StorageProviderKind.SupabaseBucket, getDisplayUrl: () => 'about:blank' };
const referenceResolver = { resolveFile: async () => null };

/**
 * The documents engine of one user: uploads and downloads files, in the background and over restarts, from `start` on.
 *
 * In browsers, each tab has an engine. One of them does the work, the others only store what they ask for. When the tab
 * of that one is closed, the next one goes on.
 */
export const createDocumentsEngine = (db: Kysely<ClinicDatabase>, userId: string, services: DocumentsServices) => {
  const { files } = services;
  const { attachments } = files;
  const gateway = createFileGateway(db);
  const store = new PersistentTransferStore(createNativeTransferRowStore(files.transfers), gateway);
  const ledger = createNativePartLedger(files.parts);
  const storedFiles = createStoredFiles(db, files, store);

  const hasBytes = async (key: string) => ((await attachments.stat(key))?.size ?? 0) > 0;
  /** Null for a file that the clinic doesn't have. */
  const keyOf = async (fileId: string) => {
    const file = await gateway.getFile(fileId);
    return file && manifestKey(file.collection, fileId);
  };
  /**
   * Throws while a missing row may still arrive. Taken for deleted, all files would lose their transfers at the first
   * start on a new database, and nobody would ever remove their copies.
   */
  const demandFirstSync = (fileId: string) => {
    if (!services.isFirstSyncCompleted()) throw new Error(`[attachments] ${fileId} may still arrive`);
  };

  const registry = new CollectionRegistry();
  for (const { id, bucket, isPinnedByDefault } of Object.values(APP_COLLECTIONS)) {
    registry.register({
      id,
      filesTable: 'files',
      syncRealm: SyncRealm.PowerSync,
      accessClass: AccessClass.LazyOrgScoped,
      thumbnailPolicy: ThumbnailPolicy.None,
      storageProvider,
      fileSystem: attachments,
      referenceResolver,
      uploadPlugin: new NativeS3MultipartUploadPlugin({
        api: services.uploads,
        uploader: services.uploader,
        source: createNativeUploadSource(attachments),
        ledger,
      }),
      downloadPlugin: new NativeDownloadPlugin({
        api: services.downloads,
        downloader: services.downloader,
        files: attachments,
      }),
      cache: {
        isFresh: (file) => hasBytes(manifestKey(file.collection, file.id)),
        onUploaded: async ({ id: fileId }) => {
          if ((await store.getTransfer(fileId, TransferKind.Upload))?.errorCode === TransferErrorCode.Blocked)
            void attempt(sendBlocked);
        },
      },
      bucket,
      pathStrategy: (file) => file.storage.path || file.id,
      sizeLimitBytes: null,
      mimeAllowlist: null,
      defaultPriority: 0,
      defaultUrgency: Urgency.Delayed,
      pipeline: { upload: [], download: [] },
      retention: { ...RETENTION, pinnedByDefault: isPinnedByDefault },
    });
  }

  /**
   * Removes the bytes of an upload that is over. They stay if the device keeps them as its copy, as of a profile
   * picture, or if the file's row is missing: it may come back, and nobody else may have the bytes.
   */
  const reclaimStagedBytes = async (fileId: string, collection: string) => {
    const file = await gateway.getFile(fileId);
    if (!file) return;
    const download = await store.getTransfer(fileId, TransferKind.Download);
    const isPinned = registry.tryGet(collection)?.retention.pinnedByDefault && file.uploadStatus === 'succeeded';
    if (!isPinned && download?.status !== TransferStatus.Succeeded)
      await attachments.remove(manifestKey(collection, fileId));
    await ledger.delete(fileId);
  };

  const coordinator = new Coordinator({
    registry,
    store,
    maxConcurrency: MAX_CONCURRENCY,
    environment: { online: services.isOnline, dataSaver: () => false, lowBattery: () => false },
    onOrphanPurged: async (fileId, kind, collection) => {
      if (kind === TransferKind.Upload) await reclaimStagedBytes(fileId, collection);
    },
  });

  const api = createDocumentsEngineApi({
    coordinator,
    store,
    maxRetriesFor: (collection) => registry.tryGet(collection)?.retention.maxRetries ?? null,
    collectionOf: async (fileId) => (await gateway.getFile(fileId))?.collection ?? null,
    isUploadConfirmed: async (fileId) => {
      const file = await gateway.getFile(fileId);
      if (!file) demandFirstSync(fileId);
      return file?.uploadStatus === 'succeeded';
    },
    hasStagedBytes: async (fileId) => {
      const key = await keyOf(fileId);
      if (!key) demandFirstSync(fileId);
      return key !== null && hasBytes(key);
    },
    listUnfinishedUploads: async () => {
      const unfinished = await gateway.listUnfinishedUploads();
      if (unfinished.length === 0) return [];
      const keys = await Promise.all(Object.keys(APP_COLLECTIONS).map((collection) => attachments.list(collection)));
      const stored = new Set(keys.flat());
      const fetched = listFetched(await store.listAll());
      const own = unfinished.filter(
        ({ fileId, collection }) => stored.has(manifestKey(collection, fileId)) && !fetched.has(fileId),
      );
      return [...own.map(({ fileId }) => fileId), ...(await gateway.listLostFiles(userId, [...fetched]))];
    },
    stageUpload: async (fileId, source, collection) => {
      void ensureNotificationPermission(services.notifications);
      services.protectChanges().catch((error) => logger.warn('The browser may clear the files away', error));
      // The ledger's parts are of the former bytes, and don't belong to the new ones.
      await ledger.delete(fileId);
      const size = await attachments.copyFrom(manifestKey(collection, fileId), source);
      attDebug('stage', 'staged bytes', { fileId, collection, source, size });
    },
    freeSpace: files.freeSpace,
    cachedUri: async (fileId) => {
      const key = await keyOf(fileId);
      return key && attachments.uri(key);
    },
    readCachedBytes: async (fileId) => {
      const key = await keyOf(fileId);
      if (!key) throw new Error(`[attachments] unknown collection for file ${fileId}`);
      return collectStream(await attachments.readable(key));
    },
    cacheUsage: storedFiles.cacheUsage,
    listCachedFiles: storedFiles.listCachedFiles,
    evictCache: storedFiles.evictCache,
    removeBytes: async (fileId) => {
      await storedFiles.removeAll(fileId);
      await ledger.delete(fileId);
    },
  });

  const bridges = [
    createDownloadNotificationBridge(api, services.notifications, services.areTransferActionsEnabled),
    createTransferFeedbackBridge(api),
  ];

  /** Gives transfers that have failed only because of an outage all their attempts again. */
  const retryAfterOutage = async (retry = api.retryTransfer) => {
    for (const transfer of await api.listTransfers()) {
      if (diedOfOutage(transfer)) await retry(transfer.fileId, transfer.kind);
    }
    await api.tick();
  };
  /** Gives them only one more attempt: an outage may last for hours, and other devices hear of each attempt. */
  const lookAgain = () => retryAfterOutage((fileId, kind) => coordinator.resumeTransfer(fileId, kind));

  const listBlocked = async () =>
    (await api.listTransfers()).filter(
      ({ status, errorCode }) => status === TransferStatus.Failed && errorCode === TransferErrorCode.Blocked,
    );
  /** Tries one of the files that a proxy has refused for their size. The others follow once it has arrived. */
  const tryBlocked = async () => {
    const [first] = await listBlocked();
    if (first) await coordinator.resumeTransfer(first.fileId, first.kind);
  };
  const sendBlocked = async () => {
    for (const { fileId, kind } of await listBlocked()) await api.retryTransfer(fileId, kind);
  };

  const followFiles = async () => {
    // Files that were still on another device may have been uploaded.
    await api.redriveDeferredDownloads();
    // The missing row of a file that is to be uploaded may be back.
    await api.recoverStalledUploads();
  };

  const stopped = new AbortController();
  let begun: Promise<void> | undefined;
  let turn: Promise<void> | undefined;

  /** Runs a step that transfers can do without: a failure is only logged. */
  const attempt = (step: () => Promise<unknown>) =>
    step().catch((error) => logger.warn('A step beside the transfers failed', error));

  const begin = async (over: AbortSignal) => {
    if (services.isFirstSyncCompleted()) await attempt(storedFiles.removeLostCopies);
    await api.start();
    await attempt(retryAfterOutage);
    await attempt(tryBlocked);
    if (over.aborted) return;
    const stopListening = files.transfers.onOtherTabsChange(() => void attempt(api.tick));
    over.addEventListener('abort', stopListening);
    services.onReturn(() => void attempt(retryAfterOutage), over);
    const timers = [setInterval(() => void attempt(lookAgain), OUTAGE_RETRY_MS)];
    timers.push(setInterval(() => void attempt(tryBlocked), BLOCKED_RETRY_MS));
    over.addEventListener('abort', () => timers.forEach(clearInterval));
    services.onFilesChange(() => void attempt(followFiles), over);
    for (const bridge of bridges) await attempt(bridge.start);
  };

  /** The work that one tab does for all of them, until it is closed or another one has taken over. */
  const run = async (lost: AbortSignal) => {
    const over = new AbortController();
    const whenOver = new Promise((resolve) => over.signal.addEventListener('abort', resolve));
    const end = () => over.abort();
    for (const signal of [lost, stopped.signal]) signal.addEventListener('abort', end);
    begun = begin(over.signal);
    try {
      await begun;
      await whenOver;
    } catch (error) {
      logger.error('The transfers could not be started', error);
    }
    end();
    const ends = Promise.all([coordinator.stop(), ...bridges.map((bridge) => bridge.stop())]);
    const ended = settleWithin(ends, LAST_ATTEMPTS_MS, () => new Error('An attempt still runs'));
    await ended.catch((error) => logger.warn('The transfers did not end in time', error));
  };

  files.transfers.onOtherTabsChange(() => store.notifyExternalChange());

  return {
    ...api,
    /**
     * The address of a file for other applications, which see it under this name. Null when its bytes are not here.
     */
    stagedUri: async (fileId: string, fileName: string) => {
      const key = await keyOf(fileId);
      const uri = key && (await attachments.uri(key));
      const { staging } = files;
      if (!key || !uri || !staging) return uri;
      const copy = `${fileId}/${fileName}`;
      const [wanted, there] = await Promise.all([attachments.stat(key), staging.stat(copy)]);
      if (there?.size !== wanted?.size) await staging.copyFrom(copy, uri);
      return staging.uri(copy);
    },
    /** Marks unsent uploads as failed before the device is wiped, so that colleagues don't wait for lost files. */
    giveUpUploads: async () => {
      for (const row of await api.listTransfers()) {
        const { fileId, kind } = row;
        if (kind !== TransferKind.Upload || row.status === TransferStatus.Succeeded) continue;
        await api.pauseUpload(fileId);
        const lost = { ...row, status: TransferStatus.Failed, errorCode: TransferErrorCode.NoBytes };
        await gateway.reflectTransfer(fileId, kind, lost);
      }
    },
    /** Resolves once the transfers run, here or in another tab. */
    start: async () => {
      const takeTurn = (lost: AbortSignal) => {
        turn = run(lost);
        return turn;
      };
      if (await services.runInOneTab(`documents-${userId}`, takeTurn, stopped.signal)) await begun;
    },
    /** Ends all transfers. Attempts that end later can write nothing. */
    stop: async () => {
      stopped.abort();
      await turn;
      await files.close();
    },
  };
};

export type DocumentsEngine = ReturnType<typeof createDocumentsEngine>;
