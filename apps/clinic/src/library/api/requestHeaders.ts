import { isAuthRetryableFetchError } from '@supabase/auth-js';
import { createLogger } from '../logging/createLogger';
import { SESSION_LOOKUP_DEADLINE_MS, withDeadline } from '../session/deadlines';
import { supabase$ } from '../session/supabase';
import { appClientHeaders } from './appClientHeaders';

const logger = createLogger('trpc');

const readAccessToken = async () => {
  const { data, error } = await withDeadline(
    supabase$.peek().auth.getSession(),
    SESSION_LOOKUP_DEADLINE_MS,
    'supabase.auth.getSession',
  );
  // There is a session, but no network to renew it. A request without its token would seem to come from a stranger.
  if (isAuthRetryableFetchError(error)) throw error;
  return data.session?.access_token;
};

export const requestHeaders = async (): Promise<Record<string, string>> => {
  try {
    const accessToken = await readAccessToken();
    return { ...appClientHeaders(), ...(accessToken && { Authorization: `Bearer ${accessToken}` }) };
  } catch (error) {
    logger.error('could not read the session for a tRPC request', error);
    throw error;
  }
};
