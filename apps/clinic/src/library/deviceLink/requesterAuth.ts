import { isAuthApiError } from '@supabase/auth-js';
import { mayHaveSentCode } from '../session/getAuthErrorMessage';
import { supabase$ } from '../session/supabase';
import { namedSeconds } from '../tooManyTries';

export type LinkCredential =
  { method: 'magiclink'; tokenHash: string } | { method: 'phone_otp'; phone: string; otp: string };

export type PhoneOtpRequestResult =
  | { ok: true }
  /** `retryAfterSeconds` is null when waiting wouldn't help. */
  | { ok: false; retryAfterSeconds: number | null; message: string };

export type RequesterAuth = {
  /** Signs in with the credential; Supabase's client then holds the session. */
  redeem: (credential: LinkCredential) => Promise<void>;
  requestPhoneOtp: (phone: string) => Promise<PhoneOtpRequestResult>;
};

const DEFAULT_WAIT_SECONDS = 60;

export const retryAfterSecondsFrom = (error: unknown): number | null => {
  if (!isAuthApiError(error) || error.status !== 429) return null;
  return namedSeconds(error.message) ?? DEFAULT_WAIT_SECONDS;
};

export const createSupabaseRequesterAuth = ({
  captchaToken,
}: {
  captchaToken?: () => Promise<string | undefined>;
}): RequesterAuth => ({
  redeem: async (credential) => {
    const { error } = await supabase$
      .peek()
      .auth.verifyOtp(
        credential.method === 'magiclink'
          ? { type: 'magiclink', token_hash: credential.tokenHash }
          : { type: 'sms', phone: credential.phone, token: credential.otp },
      );
    if (error) throw error;
  },
  requestPhoneOtp: async (phone) => {
    const options = { shouldCreateUser: false, captchaToken: await captchaToken?.() };
    const { error } = await supabase$.peek().auth.signInWithOtp({ phone, options });
    return error && !mayHaveSentCode(error)
      ? { ok: false, retryAfterSeconds: retryAfterSecondsFrom(error), message: error.message }
      : { ok: true };
  },
});
