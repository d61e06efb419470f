import type { AppRouter } from '@quorvelane/server/router';
import { useQuery } from '@tanstack/react-query';
import type { inferRouterOutputs } from '@trpc/server';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { stepUpReason } from './sessionErrors';

/** A device on which the account is signed in. */
export type SignedInSession = inferRouterOutputs<AppRouter>['sessions']['list'][number];

const STALE_AFTER_MS = 30_000;
const MAX_RETRIES = 2;

export const useSignedInSessions = () =>
  useQuery(
    useTRPC().sessions.list.queryOptions(undefined, {
      staleTime: STALE_AFTER_MS,
      refetchOnWindowFocus: true,
      retry: (failures, error) => !stepUpReason(error) && failures < MAX_RETRIES,
      // Without a network it must fail and say so, not wait in silence.
      networkMode: 'always',
      refetchOnReconnect: true,
    }),
  );
