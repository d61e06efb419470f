import type { ContentfulStatusCode } from 'hono/utils/http-status';

/**
 * Codes that the sign-in client or the application acts on. `session_revoked` is this server's own: the owner
 * ended the session from elsewhere, so the device must not go on showing data.
 */
export type AuthErrorCode =
  | 'bad_json'
  | 'bad_jwt'
  | 'current_password_invalid'
  | 'current_password_required'
  | 'invalid_credentials'
  | 'no_authorization'
  | 'over_request_rate_limit'
  | 'phone_provider_disabled'
  | 'refresh_token_already_used'
  | 'refresh_token_not_found'
  | 'same_password'
  | 'session_not_found'
  | 'session_revoked'
  | 'unexpected_failure'
  | 'user_already_exists'
  | 'user_not_found'
  | 'validation_failed'
  | 'weak_password';

/** A refusal of /auth/v1, in the words of the hosted service; the application translates the code. */
export class AuthError extends Error {
  readonly status: ContentfulStatusCode;
  readonly code: AuthErrorCode;
  /** Further fields of the answer. */
  readonly fields: Record<string, unknown>;

  constructor(
    status: ContentfulStatusCode,
    code: AuthErrorCode,
    message: string,
    fields: Record<string, unknown> = {},
  ) {
    super(message);
    this.name = 'AuthError';
    this.status = status;
    this.code = code;
    this.fields = fields;
  }
}
