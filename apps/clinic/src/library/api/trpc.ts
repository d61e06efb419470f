import type { AppRouter } from '@quorvelane/server/router';
import { createTRPCClient, httpBatchLink, httpLink, splitLink } from '@trpc/client';
import superjson from 'superjson';
import { env$ } from '../environment/environment';
import { createTimeoutFetch, TRPC_REQUEST_TIMEOUT_MS } from '../session/deadlines';
import { signalAuthFailure } from '../session/state';
import { assuranceLink } from './assuranceLink';
import { noAnswerLink } from './noAnswerLink';
import { requestHeaders } from './requestHeaders';
import { timeTellingFetch } from './serverClock';

export { fetchWithSupabaseToken } from './fetchWithSupabaseToken';

const MAX_CALLS_PER_REQUEST = 10;

const reportUnauthorized: typeof fetch = async (input, init) => {
  const response = await timeTellingFetch(input, init);
  if (response.status === 401) signalAuthFailure();
  return response;
};
const timedFetch = createTimeoutFetch(reportUnauthorized, TRPC_REQUEST_TIMEOUT_MS);

const shared = {
  transformer: superjson,
  // The links take one fixed address, but the environment is read at every request.
  url: '/trpc',
  fetch: ((input, init) => timedFetch(`${env$.peek().apiUrl}${input}`, init)) as typeof fetch,
  headers: requestHeaders,
};
const batched = { ...shared, maxItems: MAX_CALLS_PER_REQUEST };

/** Calls that wait for an event or put large files together: in a batch, they would hold up all others. */
const slowCalls = [
  'deviceLink.poll',
  'deviceLink.watch',
  'uploads.complete',
  'scheduledExport.run',
  'scheduledExport.download',
];

/** Operators' searches and people's locations are sent by POST: servers and proxies log the addresses of GETs. */
const hasDelicateInput = (path: string) =>
  path.startsWith('platform.') || path === 'onboarding.reverseGeocode' || path === 'onboarding.validatePlace';

/** The one client of the API. */
export const trpc = createTRPCClient<AppRouter>({
  links: [
    assuranceLink,
    noAnswerLink,
    splitLink({
      condition: ({ path }) => slowCalls.includes(path),
      true: httpLink({ ...shared, methodOverride: 'POST' }),
      false: splitLink({
        condition: ({ path }) => hasDelicateInput(path),
        true: httpBatchLink({ ...batched, methodOverride: 'POST' }),
        false: httpBatchLink(batched),
      }),
    }),
  ],
});
