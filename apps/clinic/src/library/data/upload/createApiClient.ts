import type { AppRouter } from '@quorvelane/server/router';
import { createTRPCClient, httpBatchLink, httpLink, isNonJsonSerializable, splitLink } from '@trpc/client';
import superjson from 'superjson';
import { appClientHeaders } from '#/library/api/appClientHeaders';
import { timeTellingFetch } from '#/library/api/serverClock';
import { env$ } from '#/library/environment/environment';
import { createTimeoutFetch, TRPC_REQUEST_TIMEOUT_MS } from '#/library/session/deadlines';

/** The time limit of an upload assumes at least this speed. */
const SLOWEST_BYTES_PER_MS = 4;
const LARGE_BYTES = 256 * 1024;
/**
 * For what the server answers at once, also on the slowest line. A connection can die without being closed: until its
 * request is given up, nothing is sent, and nothing of others arrives.
 */
const QUICK_ANSWER_MS = 20_000;

/**
 * The time limit grows with the size: a large upload that is cut off after the usual time would be repeated for ever. The
 * server also works longer on one.
 */
const timeFor = (bytes: number) =>
  (bytes > LARGE_BYTES ? TRPC_REQUEST_TIMEOUT_MS : QUICK_ANSWER_MS) + bytes / SLOWEST_BYTES_PER_MS;

const fetchInTime = (input: string, init: RequestInit): Promise<Response> => {
  const fetchWithin = (timeLimit: number) => createTimeoutFetch(timeTellingFetch, timeLimit)(input, init);
  if (init.body instanceof Uint8Array) return fetchWithin(timeFor(init.body.length));
  // The others ask a restored server, which compares its history with this device's.
  return fetchWithin(input.includes('/powersync.') ? QUICK_ANSWER_MS : TRPC_REQUEST_TIMEOUT_MS);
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
