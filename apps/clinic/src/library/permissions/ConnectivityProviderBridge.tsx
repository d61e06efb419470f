/*
 * Adapts observables to the small get-and-subscribe interface of `ConnectivityChecker` and hands
 * one checker per system to the components below.
 */
import type { Observable } from '@legendapp/state';
import { ConnectivityChecker, type Subscribable } from '@quorvelane/domain/permissions';
import { type ReactNode, useMemo } from 'react';
import { useSystem } from '../data/liveQueries';
import { isTrulyOffline$ } from '../session/offline';
import { ConnectivityCheckerProvider } from './connectivityChecker';

/**
 * `peek` reads without tracking, so changes arrive only through `subscribe`, which passes on the
 * function that ends the subscription.
 */
const follow = (value$: Observable<boolean>): Subscribable => ({
  get: () => value$.peek(),
  subscribe: (listener) => value$.onChange(listener),
});

const COMPLETE: Subscribable = { get: () => true, subscribe: () => () => {} };

/** Knows whether the device is online, and how far the first sync of the user's data has come. */
export function ConnectivityProviderBridge({ children }: { children: ReactNode }) {
  const system = useSystem();
  const checker = useMemo(
    () =>
      new ConnectivityChecker({
        isOffline: follow(isTrulyOffline$),
        // Only scopes of kind `priority` can be incomplete. Other kinds, and priorities for which
        // the system gives no observable, count as complete at once, so nothing waits for them.
        syncCompleteFor: (scope) => {
          const isComplete$ = scope.kind === 'priority' && system.getPrioritySyncCompletion$(scope.priority);
          return isComplete$ ? follow(isComplete$) : COMPLETE;
        },
      }),
    [system],
  );
  return <ConnectivityCheckerProvider value={checker}>{children}</ConnectivityCheckerProvider>;
}
