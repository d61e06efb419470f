import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useTRPC } from '#/library/signedIn/useTRPC';

/** By then, the new device has sent its description. */
const ONCE_MORE_AFTER_MS = 5000;

/** Refetches the account's sessions as soon as `isDue` is true, and once more a little later. */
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
