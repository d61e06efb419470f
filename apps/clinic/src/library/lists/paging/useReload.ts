import { useCallback, useEffect, useRef } from 'react';

type Deferred = { promise: Promise<unknown>; resolve: (done: unknown) => void };

const makeDeferred = (): Deferred => {
  let resolve: Deferred['resolve'] = () => {};
  const promise = new Promise<unknown>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
};

/**
 * Reloads a list. All calls while it is being loaded cause only one more load at its end. Resolves once what
 * was there at the call has been read.
 */
export const useReload = ({ isFetching, refetch }: { isFetching: boolean; refetch: () => Promise<unknown> }) => {
  const isBusy = useRef(isFetching);
  const wanted = useRef<Deferred>(undefined);
  useEffect(() => {
    isBusy.current = isFetching;
    if (isFetching || !wanted.current) return;
    wanted.current.resolve(refetch());
    wanted.current = undefined;
  }, [isFetching, refetch]);
  return useCallback((): Promise<unknown> => {
    if (!isBusy.current) return refetch();
    wanted.current ??= makeDeferred();
    return wanted.current.promise;
  }, [refetch]);
};
