import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useTRPC } from '#/library/signedIn/useTRPC';

/** By then the new device has described itself. */
const ONCE_MORE_AFTER_MS = 5000;

/** Asks again where the account is signed in: as soon as the flag is true, and once more a little later. */
export const useRefreshSignedInSessionsWhen = (isDue: boolean) => {
  const queries = useQueryClient();
  const trpc = useTRPC();
  useEffect(() => {
    if (!isDue) return;
    const refresh = () => void queries.invalidateQueries(trpc.sessions.list.queryFilter());
    refresh();
    const timer = setTimeout(refresh, ONCE_MORE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isDue, queries, trpc]);
};
