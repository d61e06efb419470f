/*
 * Chooses the message for a failed check of the clinic's place: a rate limit gets its own text in
 * the reader's gender, anything else the caller's generic one.
 */
import { retryAfterSecondsOf } from '@quorvelane/domain/teamPolicies';
import { type PluralFormatting, rateLimitedMessage } from '#/library/locale/retryAfterPhrase';
import { gendered, pickForReader, type ReaderGender } from '#/library/user/gendered';

export const PLACE_CHECK_RATE_LIMITED_COPY = {
  after: gendered(
    'كثرت محاولات التحقق من مكان العيادة. حاول مرة أخرى بعد {wait}.',
    'كثرت محاولات التحقق من مكان العيادة. حاولي مرة أخرى بعد {wait}.',
  ),
  wait: gendered(
    'كثرت محاولات التحقق من مكان العيادة. انتظر قليلًا ثم حاول مرة أخرى.',
    'كثرت محاولات التحقق من مكان العيادة. انتظري قليلًا ثم حاولي مرة أخرى.',
  ),
} as const;

type Options = { gender: ReaderGender; genericFailure: string; formatting: PluralFormatting };

/** Says why the clinic's place could not be checked. */
export const placeCheckFailureMessage = (error: unknown, { gender, genericFailure, formatting }: Options): string => {
  // Accepts whatever was thrown: null or an error without data has no code and ends at the generic
  // text.
  const { code } = (error as { data?: { code?: string } } | null)?.data ?? {};
  if (code !== 'TOO_MANY_REQUESTS') return genericFailure;
  const { after, wait } = pickForReader(PLACE_CHECK_RATE_LIMITED_COPY, gender);
  // With 90 seconds the text names two minutes; with -1 or no number it only asks for a little
  // patience.
  return rateLimitedMessage(retryAfterSecondsOf(error), formatting, {
    rateLimitedWait: wait,
    rateLimitedAfter: (time) => after.replace('{wait}', time),
  });
};
