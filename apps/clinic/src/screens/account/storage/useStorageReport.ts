/*
 * Measures storage in two steps, files first and the database later, and keeps the report in
 * state. Each run of `measure` takes a number from `latest`, and the result of a run that is no
 * longer the newest is dropped. Refs hold what must outlast a render: the measurement on show,
 * from which `evict` takes its file ids, and the database promise that later runs share. Freeing
 * files also tells other tabs to measure again.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { sharedTabTracker } from '#/device/tabs';
import type { DatabaseUsage } from '#/library/data/databaseUsage';
import { isAmong } from '#/library/data/isAmong';
import { useSystem } from '#/library/data/liveQueries';
import { clearRenditionCache } from '#/library/files/renditionCache';
import type { StorageReport, StorageTarget } from '#/library/files/storage/buildStorageReport';
import type { FileGrouping } from '#/library/files/storage/groupCachedFiles';
import { measureStorage, type StorageMeasurement } from '#/library/files/storage/measureStorage';

/** The message that tells other tabs to measure again after files were freed. */
const FREED = 'storage:freed';

type State = { report: StorageReport | null; isLoading: boolean; error: Error | null };

const toError = (reason: unknown) => (reason instanceof Error ? reason : new Error(String(reason)));

/**
 * Measures the space that the application uses on this device. Files are quick; the database of a large clinic takes
 * seconds, so it is measured once, and again only by `refresh`.
 */
export const useStorageReport = (grouping: FileGrouping) => {
  const { db, files, getDatabaseUsage, ensureDocuments } = useSystem();
  const [state, setState] = useState<State>({ report: null, isLoading: true, error: null });
  const shown = useRef<StorageMeasurement>(undefined);
  // Kept with the function that made it, so that a different `getDatabaseUsage` leads to a new
  // measurement.
  const database = useRef<{ getUsage: typeof getDatabaseUsage; usage: Promise<DatabaseUsage> }>(undefined);
  const latest = useRef(0);

  const measure = useCallback(
    async (onFilesShown = () => {}) => {
      latest.current += 1;
      const own = latest.current;
      const show = (measurement: StorageMeasurement, isLoading: boolean) => {
        if (own !== latest.current) return;
        shown.current = measurement;
        setState({ report: measurement.report, isLoading, error: null });
      };
      const showFirstPart = (part: StorageMeasurement) => {
        // The first part has no database yet, so it must not replace a report that has one. The
        // callback runs in either case, because `evict` waits for it.
        if (!shown.current?.report.database) show(part, true);
        onFilesShown();
      };
      const measureDatabase = () => {
        if (database.current?.getUsage !== getDatabaseUsage) {
          database.current = { getUsage: getDatabaseUsage, usage: getDatabaseUsage() };
        }
        return database.current.usage;
      };
      const lookupMimeTypes = async (fileIds: string[]) => {
        const rows = await db.selectFrom('files').select(['id', 'mime_type']).where(isAmong('id', fileIds)).execute();
        return new Map(rows.map(({ id, mime_type }) => [id, mime_type]));
      };
      // Keeps the old report, so the screen doesn't fall back to its spinner.
      setState(({ report }) => ({ report, isLoading: true, error: null }));
      try {
        const sources = { files, ensureDocuments, lookupMimeTypes, getDatabaseUsage: measureDatabase };
        show(await measureStorage(sources, grouping, showFirstPart), false);
      } catch (error) {
        if (own === latest.current) setState(({ report }) => ({ report, isLoading: false, error: toError(error) }));
      }
    },
    [db, files, getDatabaseUsage, ensureDocuments, grouping],
  );

  useEffect(() => {
    void measure();
    const stopListening = sharedTabTracker.registerMessageHandler(({ type }) => {
      if (type === FREED) void measure();
    });
    // Raising the number makes a run that is still going outdated, so it can't set state after
    // unmounting or a change of grouping.
    return () => {
      stopListening();
      latest.current += 1;
    };
  }, [measure]);

  const refresh = () => {
    // Drops a rejected promise too; otherwise a retry would get the same failure again.
    database.current = undefined;
    void measure();
  };

  /** Resolves with the number of freed bytes. */
  const evict = async (target: StorageTarget): Promise<number> => {
    const free = async () => {
      if (target.kind === 'renditions') return clearRenditionCache(files);
      const engine = await ensureDocuments();
      // The ids come from the measurement on show, so the files freed are those the user saw in
      // the group. An unknown group gives an empty list.
      const { freedBytes } = await engine.evictCache({ fileIds: shown.current?.members.get(target.group) ?? [] });
      return freedBytes;
    };
    // If this throws, no message is sent and nothing is measured again.
    const freedBytes = await free();
    sharedTabTracker.postMessage({ type: FREED });
    // Waits only for the new size of the files, not for the slower database.
    await new Promise<void>((resolve) => void measure(resolve).then(resolve));
    return freedBytes;
  };

  return { ...state, refresh, evict };
};
