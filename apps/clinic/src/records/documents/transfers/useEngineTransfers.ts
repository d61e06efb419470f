import { useMemo, useSyncExternalStore } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { TransferKind, type TransferRecord } from '#/library/files/vocabulary';
import { transferFeedOf } from './transferFeed';

type TransfersByFile = ReadonlyMap<string, TransferRecord>;
const NONE: TransfersByFile = new Map();

const useEngineStates = (kind: TransferKind, fileIds: readonly string[], enabled: boolean): TransfersByFile => {
  const feed = transferFeedOf(useSystem());
  // Sorted, so that the same files in another order don't cause a new subscription.
  const wanted = enabled ? [...new Set(fileIds)].sort().join() : '';
  const [subscribe, read] = useMemo(() => {
    const ids = wanted ? wanted.split(',') : [];
    let last = NONE;
    return [
      (listener: () => void) => feed.follow(ids, kind, listener),
      () => {
        const records = ids.map((id) => feed.get(id, kind) ?? null);
        const isUnchanged = records.every((record, at) => record === (last.get(ids[at] as string) ?? null));
        if (!isUnchanged) {
          last = new Map(records.flatMap((record) => (record ? [[record.fileId, record] as const] : [])));
        }
        return last;
      },
    ];
  }, [feed, kind, wanted]);
  return useSyncExternalStore(subscribe, read, read);
};

/** The uploads that this device makes or has made, by file id. Files that other devices upload are missing. */
export const useEngineUploadStates = (fileIds: readonly string[], enabled: boolean): TransfersByFile =>
  useEngineStates(TransferKind.Upload, fileIds, enabled);

export const useEngineDownloadStates = (fileIds: readonly string[], enabled: boolean): TransfersByFile =>
  useEngineStates(TransferKind.Download, fileIds, enabled);

/** `unread` is the result until the transfers have been read. */
const useEngineState = <Unread extends null | undefined>(
  kind: TransferKind,
  fileId: string | null | undefined,
  unread: Unread,
) => {
  const feed = transferFeedOf(useSystem());
  const [subscribe, read] = useMemo(
    () => [
      (listener: () => void) => feed.follow(fileId ? [fileId] : [], kind, listener),
      () => {
        const record = fileId ? feed.get(fileId, kind) : null;
        return record === undefined ? unread : record;
      },
    ],
    [feed, kind, fileId, unread],
  );
  return useSyncExternalStore(subscribe, read, read);
};

/**
 * The upload of one file, for a cell that renders only when it changes. Null if this device doesn't upload the file;
 * undefined until that is known.
 */
export const useEngineUploadState = (fileId: string | null | undefined): TransferRecord | null | undefined =>
  useEngineState(TransferKind.Upload, fileId, undefined);

export const useEngineDownloadState = (fileId: string | null | undefined): TransferRecord | null =>
  useEngineState(TransferKind.Download, fileId, null);
