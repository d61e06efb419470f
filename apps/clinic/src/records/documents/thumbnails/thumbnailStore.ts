import { ofSystem } from '#/library/data/ofSystem';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import type { ThumbnailSource } from '#/library/files/ThumbnailSource';
import { createLogger } from '#/library/logging/createLogger';

/** The size of the cache: as many documents as a patient with a long history has. A thumbnail takes about 10 KB. */
const MAX_KEPT = 400;
/** Changes of the table are followed at most this often: during the first sync, it changes all the time. */
const REREAD_DELAY_MS = 500;

const logger = createLogger('documents');

type Picture = Pick<ThumbnailSource, 'thumbnail_base64' | 'thumbnail_mime_type'>;
type System = Pick<PowerSyncSystem, 'db' | 'watch' | 'changeCount'>;

/**
 * The thumbnails of documents, cached. The query for a list doesn't read them: each cell in the viewport asks for its
 * own. All that are asked for while a frame is drawn, or a query runs, are read by one query.
 */
export const createThumbnailStore = (system: System) => {
  /** An LRU cache: the thumbnail that was asked for last stands last. */
  const kept = new Map<string, Picture>();
  const listeners = new Map<string, Set<() => void>>();
  const wanted = new Set<string>();
  let isReading = false;
  let watching: AbortController | undefined;
  let later: ReturnType<typeof setTimeout> | undefined;

  const keep = (id: string, picture: Picture) => {
    kept.delete(id);
    kept.set(id, picture);
    for (const oldest of kept.keys()) {
      if (kept.size <= MAX_KEPT) return;
      if (!listeners.has(oldest)) kept.delete(oldest);
    }
  };

  const readWanted = async () => {
    const ids = [...wanted].filter((id) => listeners.has(id));
    wanted.clear();
    if (ids.length === 0) return;
    const rows = await system.db
      .selectFrom('patient_documents')
      .select(['id', 'thumbnail_base64', 'thumbnail_mime_type'])
      .where('id', 'in', ids)
      .execute();
    for (const { id, ...picture } of rows) {
      if (!picture.thumbnail_base64) continue;
      keep(id, picture);
      for (const listener of listeners.get(id) ?? []) listener();
    }
  };

  const read = async () => {
    if (isReading) return;
    isReading = true;
    try {
      // A microtask later, all cells of the frame have asked.
      await Promise.resolve();
      while (wanted.size > 0) await readWanted();
    } catch (error) {
      logger.warn('The thumbnails of documents cannot be read', error);
    } finally {
      isReading = false;
    }
  };

  /** Only missing thumbnails are read again: they never change, but may arrive after their documents. */
  const lookAgain = () => {
    later = undefined;
    for (const id of listeners.keys()) if (!kept.has(id)) wanted.add(id);
    void read();
  };

  const watch = () => {
    watching = new AbortController();
    const onResult = () => {
      later ??= setTimeout(lookAgain, REREAD_DELAY_MS);
    };
    const options = { signal: watching.signal, tables: ['patient_documents'], since: system.changeCount };
    system.watch('', [], { onResult }, options).catch((error) => logger.warn('Documents cannot be followed', error));
  };

  const unwatch = () => {
    watching?.abort();
    clearTimeout(later);
    later = undefined;
  };

  return {
    get: (id: string) => kept.get(id),
    /** Caches a thumbnail that this device has just made, so that its cell needn't wait for the database. */
    keep,
    subscribe: (id: string, listener: () => void) => {
      if (listeners.size === 0) watch();
      const own = listeners.get(id) ?? new Set();
      listeners.set(id, own.add(listener));
      const picture = kept.get(id);
      if (picture) keep(id, picture);
      else {
        wanted.add(id);
        void read();
      }
      return () => {
        own.delete(listener);
        if (own.size > 0) return;
        listeners.delete(id);
        if (listeners.size === 0) unwatch();
      };
    },
  };
};

/** One store for all screens that share a `PowerSyncSystem`. */
export const thumbnailsOf = ofSystem(createThumbnailStore);
