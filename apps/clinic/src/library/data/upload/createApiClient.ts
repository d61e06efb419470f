import type { AppRouter } from '@quorvelane/server/router';
import { createTRPCClient, httpBatchLink, httpLink, isNonJsonSerializable, splitLink } from '@trpc/client';
import superjson from 'superjson';
import { appClientHeaders } from '#/library/api/appClientHeaders';
import { timeTellingFetch } from '#/library/api/serverClock';
import { env$ } from '#/library/environment/environment';
import { createTimeoutFetch, TRPC_REQUEST_TIMEOUT_MS } from '#/library/session/deadlines';

/** The time limit of an upload assumes at least this speed. */
const SLOWEST_BYTES_PER_MS = 4;

/**
 * The time limit grows with the size: a large upload that is cut off after the usual time would be repeated for ever.
 */
const fetchInTime: typeof globalThis.fetch = (input, init) => {
  const bytes = init?.body instanceof Uint8Array ? init.body.length : 0;
  return createTimeoutFetch(timeTellingFetch, TRPC_REQUEST_TIMEOUT_MS + bytes / SLOWEST_BYTES_PER_MS)(input, init);
};

/** An API client for one access token; the sync engine's calls must not wait for a screen's. */
export const createApiClient = (accessToken: string) => {
  const headers = () => ({ ...appClientHeaders(), Authorization: `Bearer ${accessToken}` });
  const options = { url: `${env$.peek().apiUrl}/trpc`, transformer: superjson, fetch: fetchInTime as never };
  return createTRPCClient<AppRouter>({
    links: [
      splitLink({
        // Uploads, which `packTransactions` has already serialised and compressed.
        condition: ({ input }) => isNonJsonSerializable(input),
        true: httpLink({
          ...options,
          headers: () => ({ ...headers(), 'content-type': 'application/json', 'content-encoding': 'gzip' }),
        }),
        false: httpBatchLink({ ...options, headers, maxItems: 10 }),
      }),
    ],
  });
};

export type ApiClient = ReturnType<typeof createApiClient>;
