import { isAuthRetryableFetchError } from '@supabase/auth-js';
import { getAuthErrorMessage, NO_CONNECTION } from './getAuthErrorMessage';

/** Why signing in, or a step of it, failed. */
export const explainAuthError = (error: unknown) =>
  isAuthRetryableFetchError(error) ? NO_CONNECTION : getAuthErrorMessage(error);
