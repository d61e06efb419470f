import { createLogger } from '#/library/logging/createLogger';
import { dropExpiredSessionForReauth } from '#/library/session/dropExpiredSessionForReauth';
import { supabase$ } from '#/library/session/supabase';
import type { Contact } from '../contacts';
import type { MfaFactor } from '../stepUp/factors';

const logger = createLogger('sign-in');

export type SignInStep =
  | { name: 'signIn' }
  | { name: 'enterCode'; contact: Contact; usePassword?: boolean }
  | { name: 'mfaSelect'; factors: readonly MfaFactor[]; contact: string }
  | {
      name: 'mfaVerify';
      factor: MfaFactor;
      factors: readonly MfaFactor[];
      contact: string;
      /** Absent when the service did not answer; then the code's own check asks again. */
      challengeId?: string;
    };

export const verifiedFactors = (factors: readonly MfaFactor[] | undefined) =>
  (factors ?? []).filter(({ status }) => status === 'verified');

/** Asks the service to expect, or to send, a code of this factor. */
export const challengeFactor = async ({ id }: MfaFactor) => {
  const { data } = await supabase$.peek().auth.mfa.challenge({ factorId: id });
  return data?.id;
};

export const verifyStep = async (
  factor: MfaFactor,
  factors: readonly MfaFactor[],
  contact: string,
): Promise<SignInStep> => ({
  name: 'mfaVerify',
  factor,
  factors,
  contact,
  challengeId: await challengeFactor(factor),
});

/** What follows the first factor of an account that has a second one. */
export const secondFactorStep = async (factors: readonly MfaFactor[], contact: string): Promise<SignInStep> => {
  const [only, ...others] = factors;
  return only && others.length === 0 ? verifyStep(only, factors, contact) : { name: 'mfaSelect', factors, contact };
};

/** For whoever can't show the second factor, or took the wrong account. */
export const endHalfSignIn = () =>
  dropExpiredSessionForReauth().catch((error) =>
    logger.error('Failed to clear the session from the MFA hand-off', error),
  );
