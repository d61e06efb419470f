/*
 * Enrols the phone, with a step-up if needed, and then requests a challenge for the new factor.
 * The ids of both go back to the caller for checking the code.
 */
import type { AuthError } from '@supabase/auth-js';
import { changeWithStepUp } from '#/library/session/stepUp';
import { supabase$ } from '#/library/session/supabase';
import { TO_ADD_FACTOR } from './dialogParts';
import type { SentCode } from './PhoneFactorCode';

type Added = { sent: SentCode } | { error: AuthError; isNumberRefused: boolean };

/** Adds a phone as a second factor, and has the code sent to it that activates it. */
export const addPhoneFactor = async (phone: string, friendlyName?: string): Promise<Added> => {
  const { mfa } = supabase$.peek().auth;
  const enrolled = await changeWithStepUp(
    () => mfa.enroll({ factorType: 'phone', phone, friendlyName }),
    TO_ADD_FACTOR,
  );
  // Tells the caller to show the error at the number; a failed challenge below concerns the whole
  // form.
  if (enrolled.error) return { error: enrolled.error, isNumberRefused: true };
  const factorId = enrolled.data.id;
  const { data, error } = await mfa.challenge({ factorId });
  return error ? { error, isNumberRefused: false } : { sent: { factorId, challengeId: data.id, phone } };
};
