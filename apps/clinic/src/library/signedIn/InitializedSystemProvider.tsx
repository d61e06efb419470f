/*
 * Holds the screens back until the database of the current session is open, and draws nothing
 * without a session. SystemProvider supplies the system, KeyedInit gives each instance of it a
 * subtree of its own, and Init opens it through a query. Once it is open, Init registers what to
 * do when this instance takes over or shuts down.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useEffect } from 'react';
import { SystemProvider, useSystem } from '../data/liveQueries';
import { useSupabaseSession } from '../session/useSupabaseSession';
import { queryClient } from './queryClient';
import { useSingleAppInstanceContext } from './singleAppInstance';

type Props = {
  children: ReactNode;
  skipInitialize?: boolean;
  /** Shown until the database is open. */
  fallback?: ReactNode;
};

/** Draws its children once the signed-in user's own database is open. */
export function InitializedSystemProvider({ children, skipInitialize = false, fallback = null }: Props) {
  const [session] = useSupabaseSession();
  if (!session) return null;
  return (
    <SystemProvider>
      <KeyedInit skipInitialize={skipInitialize} fallback={fallback}>
        {children}
      </KeyedInit>
    </SystemProvider>
  );
}

// One subtree for each system: screens of one user never go on over the database of the next.
function KeyedInit(props: Required<Props>) {
  // Needs a component of its own, since useSystem has to be called beneath SystemProvider.
  const { instanceId } = useSystem();
  return <Init key={instanceId} {...props} />;
}

function Init({ children, skipInitialize, fallback }: Required<Props>) {
  const system = useSystem();
  const { registerHook, markNonReusable } = useSingleAppInstanceContext();
  // As a query with an endless lifetime, a finished opening is not repeated on a remount or on
  // focus.
  const { data: isReady } = useQuery(
    {
      queryKey: ['init', system.instanceId],
      queryFn: async () => {
        if (!skipInitialize) await system.init();
        // A query function must not resolve to undefined, which would count as a failure.
        return true;
      },
      networkMode: 'always',
      staleTime: Number.POSITIVE_INFINITY,
      gcTime: Number.POSITIVE_INFINITY,
    },
    queryClient,
  );

  useEffect(() => {
    if (skipInitialize || !isReady) return;
    // The returned function removes the hook when the system changes or the screen goes.
    return registerHook({
      onAfterCurrentInstanceTakeover: () => system.reconnect(),
      onBeforeCurrentInstanceShutdown: async () => {
        // Comes before the closing, so the instance stops counting as reusable while close is
        // still running.
        markNonReusable();
        await system.close();
      },
    });
  }, [system, isReady, skipInitialize, registerHook, markNonReusable]);

  return isReady ? children : fallback;
}
