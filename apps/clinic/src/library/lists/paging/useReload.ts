import { useCallback, useEffect, useRef } from 'react';

/** Reloads a list. All calls while it is being loaded cause only one more load at its end. */
export const useReload = ({ isFetching, refetch }: { isFetching: boolean; refetch: () => Promise<unknown> }) => {
  const isBusy = useRef(isFetching);
  const isWanted = useRef(false);
  useEffect(() => {
    isBusy.current = isFetching;
    if (isFetching || !isWanted.current) return;
    isWanted.current = false;
    void refetch();
  }, [isFetching, refetch]);
  return useCallback(() => {
    if (isBusy.current) isWanted.current = true;
    else void refetch();
  }, [refetch]);
};
