import { ofSystem } from '#/library/data/ofSystem';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import type { ThumbnailSource } from '#/library/files/ThumbnailSource';
import { createLogger } from '#/library/logging/createLogger';

/** As many as a patient with a long history has. A picture takes about 10 KB. */
const MAX_KEPT = 400;
/** Pictures that come later may wait: a first download changes the table all the time. */
const PATIENCE_MS = 500;

const logger = createLogger('documents');

type Picture = Pick<ThumbnailSource, 'thumbnail_base64' | 'thumbnail_mime_type'>;
type System = Pick<PowerSyncSystem, 'db' | 'watch' | 'changeCount'>;

/**
 * The small pictures of documents. A document's list doesn't read them, each cell in sight asks for its own. What is
 * asked for while a frame is drawn, or a query runs, is read by one query.
 */
export const createThumbnailStore = (system: System) => {
  /** The one that was asked for last stands last. */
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
      // All cells of a frame ask before this goes on.
      await Promise.resolve();
      while (wanted.size > 0) await readWanted();
    } catch (error) {
      logger.warn('The small pictures of documents can not be read', error);
    } finally {
      isReading = false;
    }
  };

  /** A picture never changes once it is there, but it may arrive after its document. */
  const lookAgain = () => {
    later = undefined;
    for (const id of listeners.keys()) if (!kept.has(id)) wanted.add(id);
    void read();
  };

  const watch = () => {
    watching = new AbortController();
    const onResult = () => {
      later ??= setTimeout(lookAgain, PATIENCE_MS);
    };
    const options = { signal: watching.signal, tables: ['patient_documents'], since: system.changeCount };
    system.watch('', [], { onResult }, options).catch((error) => logger.warn('Documents can not be followed', error));
  };

  const unwatch = () => {
    watching?.abort();
    clearTimeout(later);
    later = undefined;
  };

  return {
    get: (id: string) => kept.get(id),
    /** For a picture that was made here: its cell doesn't wait for the database. */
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

/** It goes with the database of whoever is signed in. */
export const thumbnailsOf = ofSystem(createThumbnailStore);
