import { perStore } from './perStore.ts';

/**
 * Notes in which scopes (see `bucketsOf.ts`) devices have something to learn: rows of theirs have changed, or a session
 * has ended. The streams of all others sleep on.
 */
export const scopeNewsOf = perStore(({ sqlite }) => {
  const counts = new Map<string, number>();
  const fresh = new Set<string>();
  /** Changes when another process has written, as `npm run operator` does: nobody knows in which scopes. */
  const selectVersion = sqlite.prepare<[], number>('pragma data_version').pluck();
  let lastVersion = selectVersion.get();

  return {
    /** To be called in the transaction that brings the news. */
    add: (scope: string): void => {
      counts.set(scope, (counts.get(scope) ?? 0) + 1);
      fresh.add(scope);
    },
    /** What was read of the scope's buckets holds for as long as this stays the same. */
    stateOf: (scope: string): string => `${selectVersion.get()} ${counts.get(scope)}`,
    /** Tells of a scope whether there was news since the last call. */
    take: (): ((scope: string) => boolean) => {
      const taken = new Set(fresh);
      fresh.clear();
      const version = selectVersion.get();
      const hasAnotherWritten = version !== lastVersion;
      lastVersion = version;
      return (scope) => hasAnotherWritten || taken.has(scope);
    },
  };
});
