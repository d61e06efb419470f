import type { AppRouter } from '@quorvelane/server/router';
import { createTRPCClient, httpBatchLink, httpLink, isNonJsonSerializable, splitLink } from '@trpc/client';
import superjson from 'superjson';
import { appClientHeaders } from '#/library/api/appClientHeaders';
import { timeTellingFetch } from '#/library/api/serverClock';
import { env$ } from '#/library/environment/environment';
import { createTimeoutFetch, TRPC_REQUEST_TIMEOUT_MS } from '#/library/session/deadlines';
import { makePieceSender, PIECE_BYTES } from './sendInPieces';

/** The time limit of an upload assumes at least this speed. */
const SLOWEST_BYTES_PER_MS = 4;
/**
 * For what the server answers at once, also on the slowest line. A connection can die without being closed: until its
 * request is given up, nothing is sent, and nothing of others arrives.
 */
const QUICK_ANSWER_MS = 20_000;

/**
 * The time limit grows with the size: a large upload that is cut off after the usual time would be repeated for ever. The
 * server also works longer on one.
 */
const timeFor = (bytes: number, workBytes: number) =>
  (workBytes > PIECE_BYTES ? TRPC_REQUEST_TIMEOUT_MS : QUICK_ANSWER_MS) +
  Math.max(bytes, workBytes) / SLOWEST_BYTES_PER_MS;

const sendInPieces = makePieceSender();

const fetchInTime = (input: string, init: RequestInit): Promise<Response> => {
  const fetchWithin = (timeLimit: number, more?: RequestInit) =>
    createTimeoutFetch(timeTellingFetch, timeLimit)(input, { ...init, ...more });
  const send = (part: Uint8Array, headers: object, workBytes: number) =>
    fetchWithin(timeFor(part.length, workBytes), { body: part as BodyInit, headers: { ...init.headers, ...headers } });
  const { body } = init;
  if (body instanceof Uint8Array) return body.length > PIECE_BYTES ? sendInPieces(body, send) : send(body, {}, 0);
  // Rows that a restored server has lost, with their small pictures.
  if (typeof body === 'string' && body.length > PIECE_BYTES) return sendInPieces(new TextEncoder().encode(body), send);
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
