import { createTimeoutFetch } from '#/library/session/deadlines';
import { settleWithin } from '#/utils/settleWithin';
import { endSupportSession, getSupportSession } from '../session/supportSession';
import { createSupportClient, type SupportClient } from './createSupportClient';
import { SupportUnavailableError } from './SupportError';

/** After this time a request has failed, so that people learn that their message may not have arrived. */
const REQUEST_TIMEOUT_MS = 30_000;

let client: SupportClient | undefined;

/** The application's one client of the helpdesk. */
export const getSupportClient = (): SupportClient => {
  client ??= createSupportClient({
    // The session comes from our own server, for which it may wait for minutes.
    getSession: () => settleWithin(getSupportSession(), REQUEST_TIMEOUT_MS, () => new SupportUnavailableError()),
    fetch: createTimeoutFetch((input, init) => fetch(input, init), REQUEST_TIMEOUT_MS),
    onSessionRejected: endSupportSession,
  });
  return client;
};
