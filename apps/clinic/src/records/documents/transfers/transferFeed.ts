import { ofSystem } from '#/library/data/ofSystem';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import type { DocumentsEngine } from '#/library/files/createDocumentsEngine';
import { transferKey } from '#/library/files/transferRules';
import type { TransferKind, TransferRecord } from '#/library/files/vocabulary';
import { createLogger } from '#/library/logging/createLogger';
import { isSameContent } from '#/utils/isSameContent';
import { pause } from '#/utils/pause';

/** The pause between two reads. Progress is reported many times a second, and each read gets all transfers. */
const BETWEEN_READS_MS = 100;

const logger = createLogger('documents');

type Transfers = ReadonlyMap<string, TransferRecord>;

type TransferFeed = {
  /** Null: this device has no such transfer; undefined: not read yet. The same object until something in it changes. */
  get(fileId: string, kind: TransferKind): TransferRecord | null | undefined;
  /** Calls `listener` when one of these transfers has changed. Returns a function that ends that. */
  follow(fileIds: readonly string[], kind: TransferKind, listener: () => void): () => void;
};

/**
 * The transfers of this device, for hundreds of cells at once: they are read once for all followers, and each follower
 * is only told of its own.
 */
const createTransferFeed = (
  ensureDocuments: () => Promise<Pick<DocumentsEngine, 'watch' | 'listTransfers'>>,
): TransferFeed => {
  const listeners = new Map<string, Set<() => void>>();
  let transfers: Transfers | undefined;
  let stop: (() => void) | undefined;

  const publish = (next: Transfers) => {
    const former = transfers;
    transfers = next;
    const concerned = new Set<() => void>();
    for (const [key, theirs] of listeners) {
      if (!former || former.get(key) !== next.get(key)) for (const listener of theirs) concerned.add(listener);
    }
    for (const listener of concerned) listener();
  };

  const start = () => {
    const over = new AbortController();
    let unwatch = () => {};
    let isReading = false;
    let hasChanged = false;

    const read = async ({ listTransfers }: Pick<DocumentsEngine, 'listTransfers'>) => {
      const rows = (await listTransfers()).map((row) => {
        const key = transferKey(row.fileId, row.kind);
        const former = transfers?.get(key);
        return [key, former && isSameContent(former, row) ? former : row] as const;
      });
      if (!over.signal.aborted) publish(new Map(rows));
    };

    const run = async () => {
      const engine = await ensureDocuments();
      if (over.signal.aborted) return;
      const refresh = async () => {
        hasChanged = true;
        if (isReading) return;
        isReading = true;
        while (hasChanged && !over.signal.aborted) {
          hasChanged = false;
          await read(engine).catch((error) => logger.warn('The transfers could not be read', error));
          await pause(BETWEEN_READS_MS);
        }
        isReading = false;
      };
      unwatch = engine.watch(() => void refresh());
      await refresh();
    };

    run().catch((error) => {
      logger.warn('The transfers could not be followed', error);
      // The next `follow` tries again.
      if (!over.signal.aborted) stop = undefined;
    });
    return () => {
      over.abort();
      unwatch();
      transfers = undefined;
    };
  };

  return {
    get: (fileId, kind) => transfers && (transfers.get(transferKey(fileId, kind)) ?? null),
    follow: (fileIds, kind, listener) => {
      const keys = fileIds.map((fileId) => transferKey(fileId, kind));
      for (const key of keys) listeners.set(key, (listeners.get(key) ?? new Set()).add(listener));
      if (keys.length > 0) stop ??= start();
      return () => {
        for (const key of keys) {
          const theirs = listeners.get(key);
          theirs?.delete(listener);
          if (theirs?.size === 0) listeners.delete(key);
        }
        if (listeners.size > 0) return;
        stop?.();
        stop = undefined;
      };
    },
  };
};

/** One feed for all screens that share a `PowerSyncSystem`. */
export const transferFeedOf = ofSystem(({ ensureDocuments }: Pick<PowerSyncSystem, 'ensureDocuments'>) =>
  createTransferFeed(ensureDocuments),
);
