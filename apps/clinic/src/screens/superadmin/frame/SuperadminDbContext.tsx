import { createSuperadminDbFromTrpc, type SuperadminDb } from '@quorvelane/superadmin-db/createSuperadminDb';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';

type Value = SuperadminDb & {
  /**
   * Must be part of every live query's key. A live query whose rows could not be loaded is empty, and never retries:
   * this number changes with the first success after a failure, and so starts it anew.
   */
  attempt: number;
};

const SuperadminDbContext = createContext<Value | null>(null);

/** Provides one store for all pages of the console, for as long as it is open. */
export function SuperadminDbProvider({ children }: { children: ReactNode }) {
  const [db] = useState(() => createSuperadminDbFromTrpc(trpc, queryClient));
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    const failed = new Set<string>();
    return queryClient.getQueryCache().subscribe((event) => {
      const { queryKey, queryHash } = event.query;
      if (event.type !== 'updated' || queryKey[0] !== 'superadmin') return;
      if (event.action.type === 'error') failed.add(queryHash);
      if (event.action.type === 'success' && failed.delete(queryHash)) setAttempt((last) => last + 1);
    });
  }, []);
  const value = useMemo(() => ({ ...db, attempt }), [db, attempt]);
  return <SuperadminDbContext value={value}>{children}</SuperadminDbContext>;
}

/** The platform's data, on the pages of the console. */
export const useSuperadminDb = (): Value => {
  const db = useContext(SuperadminDbContext);
  if (!db) throw new Error('useSuperadminDb must be used within a <SuperadminDbProvider>');
  return db;
};
