import { APP_COLLECTIONS, collectionSpec } from '@quorvelane/domain/fileCollections';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { UserFiles } from '#/device/files/UserFiles';
import { createBuildRefusedDocumentsQuery } from '#/library/data/upload/refusedChanges';
import type { CachedFileEntry } from '../createDocumentsEngineApi';
import { manifestKey } from '../manifestKey';
import type { PersistentTransferStore } from '../store/PersistentTransferStore';
import { transferKey } from '../transferRules';
import { TransferKind, type TransferRecord, TransferStatus } from '../vocabulary';
import { readUploadStatuses } from './readUploadStatuses';
import { summarizeCache } from './summarizeCache';

type Row = TransferRecord | null | undefined;

/** Whether an upload still needs the file's bytes, as it also does while it is paused or has failed. */
const isToBeSent = (upload: Row) => !!upload && upload.status !== TransferStatus.Succeeded;

const UNDER_WAY: readonly TransferStatus[] = [TransferStatus.Queued, TransferStatus.Processing];
const isArriving = (download: Row) => !!download && UNDER_WAY.includes(download.status);

const REMOVED_TOGETHER = 50;

/** The files that are stored on the device: measures them, and removes copies to free space. */
export const createStoredFiles = (
  db: Kysely<ClinicDatabase>,
  { attachments, renditions, staging }: Pick<UserFiles, 'attachments' | 'renditions' | 'staging'>,
  store: PersistentTransferStore,
) => {
  const read = async () => {
    const keys = await Promise.all(Object.keys(APP_COLLECTIONS).map((collection) => attachments.list(collection)));
    const stored = await Promise.all(keys.flat().map(async (key) => ({ key, stat: await attachments.stat(key) })));
    const rows = new Map((await store.listAll()).map((row) => [transferKey(row.fileId, row.kind), row]));
    const fileIdOf = (key: string) => key.slice(key.indexOf('/') + 1);
    const statuses = await readUploadStatuses(
      db,
      stored.map(({ key }) => fileIdOf(key)),
    );
    return stored.map(({ key, stat }) => {
      const fileId = fileIdOf(key);
      const collection = key.slice(0, key.indexOf('/'));
      const upload = rows.get(transferKey(fileId, TransferKind.Upload));
      const download = rows.get(transferKey(fileId, TransferKind.Download));
      return {
        key,
        fileId,
        collection,
        bytes: stat?.size ?? 0,
        pending: statuses.get(fileId) !== 'succeeded' || isToBeSent(upload) || isArriving(download),
        pinned: download?.pinned ?? collectionSpec(collection)?.isPinnedByDefault ?? false,
        updatedAt: (download ?? upload)?.updatedAt ?? 0,
      };
    });
  };

  /** Removes what was made from a file: its rendition, and the copies for other applications. */
  const removeDerived = async (fileId: string) => {
    await renditions.remove(fileId);
    for (const copy of (await staging?.list(fileId)) ?? []) await staging?.remove(copy);
  };

  /** Removes all bytes of a file, also if its row is gone. */
  const removeAll = async (fileId: string) => {
    for (const collection of Object.keys(APP_COLLECTIONS)) await attachments.remove(manifestKey(collection, fileId));
    await removeDerived(fileId);
  };

  /**
   * Forgets a download before its copy is removed. False if the file is needed by now: removing thousands takes a
   * while, and people go on working, also in other tabs.
   */
  const forgetDownload = async (fileId: string) =>
    !isToBeSent(await store.getTransfer(fileId, TransferKind.Upload)) &&
    store.remove(fileId, TransferKind.Download, (download) => download.pinned || isArriving(download));

  return {
    removeAll,

    listCachedFiles: async (): Promise<CachedFileEntry[]> =>
      (await read()).map(({ fileId, collection, bytes, pending, pinned }) => ({
        fileId,
        collection,
        bytes,
        pending,
        pinned,
      })),

    cacheUsage: async () =>
      summarizeCache(
        (await read()).map(({ key, bytes, pending, pinned, updatedAt }) => ({
          key,
          size: bytes,
          hash: null,
          lastAccessAt: updatedAt,
          accessCount: 1,
          dirty: pending,
          pinned,
        })),
      ),

    /** Removes copies of files that the server has. Pending and pinned files stay, even if they are among `fileIds`. */
    evictCache: async ({ fileIds }: { fileIds: readonly string[] }) => {
      const asked = new Set(fileIds);
      const copies = (await read()).filter(({ fileId, pending, pinned }) => asked.has(fileId) && !pending && !pinned);
      const freed = { freedBytes: 0, evictedFiles: 0 };
      for (let at = 0; at < copies.length; at += REMOVED_TOGETHER) {
        const next = copies.slice(at, at + REMOVED_TOGETHER);
        const areFree = await Promise.all(next.map(({ fileId }) => forgetDownload(fileId)));
        const evicted = next.filter((_, index) => areFree[index]);
        await Promise.all(evicted.map(({ key }) => attachments.remove(key)));
        freed.freedBytes += evicted.reduce((sum, { bytes }) => sum + bytes, 0);
        freed.evictedFiles += evicted.length;
      }
      return freed;
    },

    /**
     * Removes copies of files that were deleted elsewhere, or that the user may not see any more. Files that the server
     * doesn't have yet stay: their row may only be missing for a while. So do those of refused documents, which the user
     * may still want to save.
     */
    removeLostCopies: async () => {
      const rows = await store.listAll();
      const staged = rows.filter(({ kind, status }) => kind === TransferKind.Upload && status !== 'succeeded');
      const refused = await createBuildRefusedDocumentsQuery()(db).execute();
      const own = new Set([...staged, ...refused].map(({ fileId }) => fileId));
      const copies = rows.filter(({ status, fileId }) => status === 'succeeded' && !own.has(fileId));
      const derived = [...(await renditions.list()), ...((await staging?.list()) ?? [])];
      const fileIds = [...new Set([...copies.map(({ fileId }) => fileId), ...derived])];
      if (fileIds.length === 0) return;
      const known = await readUploadStatuses(db, fileIds);
      for (const { fileId, collection, kind } of copies) {
        if (known.has(fileId)) continue;
        await attachments.remove(manifestKey(collection, fileId));
        await store.remove(fileId, kind);
      }
      for (const fileId of derived) if (!known.has(fileId)) await removeDerived(fileId);
    },
  };
};
