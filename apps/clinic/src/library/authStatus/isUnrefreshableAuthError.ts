export const UNREFRESHABLE_AUTH_CODES: ReadonlySet<string> = new Set([
  'refresh_token_not_found',
  'refresh_token_already_used',
  'invalid_grant',
  'session_not_found',
]);

type Failure = { code?: string; name?: string; status?: number };

/** Whether a failed refresh means that the session is gone, and not that the network or the server is away. */
export const isUnrefreshableAuthError = (error: unknown): boolean => {
  const { code = '', name, status }: Failure = error ?? {};
  if (UNREFRESHABLE_AUTH_CODES.has(code)) return true;
  if (name === 'AuthRetryableFetchError' || !status) return false;
  return status !== 429 && status < 500;
};
