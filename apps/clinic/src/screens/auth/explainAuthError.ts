import { isAuthRetryableFetchError } from '@supabase/auth-js';
import { getAuthErrorMessage } from '../../library/session/getAuthErrorMessage';

/** Why signing in, or a step of it, failed. */
export const explainAuthError = (error: unknown) =>
  isAuthRetryableFetchError(error)
    ? 'لا يمكن الوصول إلى الخادم. تحقّق من اتصالك بالإنترنت ثم حاول مرة أخرى.'
    : getAuthErrorMessage(error);
