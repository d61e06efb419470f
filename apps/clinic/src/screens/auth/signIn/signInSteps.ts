import { createLogger } from '#/library/logging/createLogger';
import { dropExpiredSessionForReauth } from '#/library/session/dropExpiredSessionForReauth';
import { supabase$ } from '#/library/session/supabase';
import type { Contact } from '../contacts';
import type { MfaFactor } from '../stepUp/factors';

const logger = createLogger('sign-in');

export type SignInStep =
  | { name: 'signIn' }
  | { name: 'enterCode'; contact: Contact; isCodeDoubtful: boolean; askedAt: number; usePassword?: boolean }
  | { name: 'mfaSelect'; factors: readonly MfaFactor[]; contact: string }
  | {
      name: 'mfaVerify';
      factor: MfaFactor;
      factors: readonly MfaFactor[];
      contact: string;
      /** Absent if the service didn't answer; `verifyFactor` then requests another challenge. */
      challengeId?: string;
    };

export const verifiedFactors = (factors: readonly MfaFactor[] | undefined) =>
  (factors ?? []).filter(({ status }) => status === 'verified');

/** Begins a challenge: the service expects a code of this factor, and sends it if the factor is a phone. */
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

/** The step that follows the first factor: the choice among several second ones, or the code of the only one. */
export const secondFactorStep = async (factors: readonly MfaFactor[], contact: string): Promise<SignInStep> => {
  const [only, ...others] = factors;
  return only && others.length === 0 ? verifyStep(only, factors, contact) : { name: 'mfaSelect', factors, contact };
};

/** Ends a session that lacks its second factor, so that the user can sign in anew or with another account. */
export const endHalfSignIn = () =>
  dropExpiredSessionForReauth().catch((error) =>
    logger.error('Failed to clear the session from the MFA hand-off', error),
  );
