import { createTimeoutFetch } from '../../session/deadlines';
import { endSupportSession, getSupportSession } from '../session/supportSession';
import { createSupportClient, type SupportClient } from './createSupportClient';

/** A message without an answer by then has failed: whoever wrote it must hear of it. */
const REQUEST_TIMEOUT_MS = 30_000;

let client: SupportClient | undefined;

/** The application's one client of the helpdesk. */
export const getSupportClient = (): SupportClient => {
  client ??= createSupportClient({
    getSession: getSupportSession,
    fetch: createTimeoutFetch((input, init) => fetch(input, init), REQUEST_TIMEOUT_MS),
    onSessionRejected: endSupportSession,
  });
  return client;
};
