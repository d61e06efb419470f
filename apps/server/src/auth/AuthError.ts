import type { ContentfulStatusCode } from 'hono/utils/http-status';

/**
 * Codes that the sign-in client or the application acts on. Seven are this server's own: `email_send_failed`,
 * `codes_run_short`, since a code may come all the same and must then be asked for,
 * `totp_code_used`, since the authenticator's next code must be waited for, `session_revoked`, since a device whose
 * owner ended its session from elsewhere must not go on showing data, `phone_country_code_missing`, since a number
 * without it would open an empty account, `operator_factor_required`, since those who run the service must not be left
 * with a password alone, and `identity_unlinked`, since an account with Google or Apple that its user has taken out
 * must not come back by itself.
 */
export type AuthErrorCode =
  | 'bad_json'
  | 'bad_jwt'
  | 'captcha_failed'
  | 'codes_run_short'
  | 'current_password_invalid'
  | 'current_password_required'
  | 'email_address_invalid'
  | 'email_address_not_authorized'
  | 'email_conflict_identity_not_deletable'
  | 'email_exists'
  | 'email_not_confirmed'
  | 'email_send_failed'
  | 'identity_already_exists'
  | 'identity_not_found'
  | 'identity_unlinked'
  | 'insufficient_aal'
  | 'invalid_credentials'
  | 'mfa_challenge_expired'
  | 'mfa_factor_name_conflict'
  | 'mfa_factor_not_found'
  | 'mfa_verification_failed'
  | 'no_authorization'
  | 'operator_factor_required'
  | 'otp_expired'
  | 'over_email_send_rate_limit'
  | 'over_request_rate_limit'
  | 'over_sms_send_rate_limit'
  | 'phone_country_code_missing'
  | 'phone_exists'
  | 'phone_not_confirmed'
  | 'phone_provider_disabled'
  | 'provider_disabled'
  | 'refresh_token_already_used'
  | 'refresh_token_not_found'
  | 'same_password'
  | 'reauthentication_needed'
  | 'session_not_found'
  | 'session_revoked'
  | 'signup_disabled'
  | 'single_identity_not_deletable'
  | 'sms_send_failed'
  | 'too_many_enrolled_mfa_factors'
  | 'totp_code_used'
  | 'unexpected_failure'
  | 'user_already_exists'
  | 'user_banned'
  | 'user_not_found'
  | 'validation_failed'
  | 'weak_password'
  | 'webauthn_challenge_expired'
  | 'webauthn_credential_exists'
  | 'webauthn_credential_not_found'
  | 'webauthn_verification_failed';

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

/** Carries the seconds until the next try is allowed. */
export class TooManyTries extends AuthError {
  readonly retryAfterSeconds: number;

  constructor(
    retryAfterSeconds: number,
    code: 'over_request_rate_limit' | 'over_email_send_rate_limit' | 'over_sms_send_rate_limit',
  ) {
    super(429, code, `Too many tries. Try again in ${retryAfterSeconds} seconds.`);
    this.retryAfterSeconds = retryAfterSeconds;
  }
}
