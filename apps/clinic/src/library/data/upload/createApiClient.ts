import type { AppRouter } from '@quorvelane/server/router';
import { createTRPCClient, httpBatchLink } from '@trpc/client';
import superjson from 'superjson';
import { appClientHeaders } from '../../api/appClientHeaders';
import { env$ } from '../../environment/environment';
import { createTimeoutFetch, TRPC_REQUEST_TIMEOUT_MS } from '../../session/deadlines';

/** An API client for one access token; the sync engine's calls must not wait for a screen's. */
export const createApiClient = (accessToken: string) =>
  createTRPCClient<AppRouter>({
    links: [
      httpBatchLink({
        url: `${env$.peek().apiUrl}/trpc`,
        transformer: superjson,
        maxItems: 10,
        headers: () => ({ ...appClientHeaders(), Authorization: `Bearer ${accessToken}` }),
        fetch: createTimeoutFetch(globalThis.fetch, TRPC_REQUEST_TIMEOUT_MS) as never,
      }),
    ],
  });

export type ApiClient = ReturnType<typeof createApiClient>;
