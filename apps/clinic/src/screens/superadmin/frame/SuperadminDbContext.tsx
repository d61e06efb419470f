import { createSuperadminDbFromTrpc, type SuperadminDb } from '@quorvelane/superadmin-db/createSuperadminDb';
import { createContext, type ReactNode, useContext, useState } from 'react';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';

const SuperadminDbContext = createContext<SuperadminDb | null>(null);

/** One store for all pages of the console, for as long as it is open. */
export function SuperadminDbProvider({ children }: { children: ReactNode }) {
  const [db] = useState(() => createSuperadminDbFromTrpc(trpc, queryClient));
  return <SuperadminDbContext value={db}>{children}</SuperadminDbContext>;
}

/** The platform's data, on the pages of the console. */
export const useSuperadminDb = (): SuperadminDb => {
  const db = useContext(SuperadminDbContext);
  if (!db) throw new Error('useSuperadminDb must be used within a <SuperadminDbProvider>');
  return db;
};
