import { retryAfterSecondsOf } from '@quorvelane/domain/teamPolicies';
import { type PluralFormatting, rateLimitedMessage } from '#/library/locale/retryAfterPhrase';
import { gendered, pickForReader, type ReaderGender } from '#/library/user/gendered';

/** The outcome of asking the server in which country and city a point lies. */
export type GeocodeOutcome =
  | { kind: 'place'; country: string | null; city: string | null }
  | { kind: 'rate_limited'; retryAfterSeconds?: number }
  | { kind: 'timeout' }
  | { kind: 'error' };

export const GEOCODE_TIMEOUT_MS = 8000;

/** "{wait}" stands for the time to wait. */
export const GEOCODE_RATE_LIMITED_COPY = {
  after: gendered(
    'كثرت محاولات تحديد المدينة من الموقع. اختر المدينة بنفسك، أو حاول مرة أخرى بعد {wait}.',
    'كثرت محاولات تحديد المدينة من الموقع. اختاري المدينة بنفسك، أو حاولي مرة أخرى بعد {wait}.',
  ),
  wait: gendered(
    'كثرت محاولات تحديد المدينة من الموقع. اختر المدينة بنفسك، أو انتظر قليلًا ثم حاول مرة أخرى.',
    'كثرت محاولات تحديد المدينة من الموقع. اختاري المدينة بنفسك، أو انتظري قليلًا ثم حاولي مرة أخرى.',
  ),
};

const textOrNull = (value: unknown) => (typeof value === 'string' && value !== '' ? value : null);

export const geocodeOutcomeOfResult = (answer: unknown): GeocodeOutcome => {
  const { country, city } = (answer ?? {}) as { country?: unknown; city?: unknown };
  return { kind: 'place', country: textOrNull(country), city: textOrNull(city) };
};

export const geocodeOutcomeOfError = (failure: unknown): GeocodeOutcome => {
  const code = (failure as { data?: { code?: unknown } | null } | null | undefined)?.data?.code;
  if (code !== 'TOO_MANY_REQUESTS') return { kind: 'error' };
  return { kind: 'rate_limited', retryAfterSeconds: retryAfterSecondsOf(failure) };
};

type Options = { timeoutMs?: number; onTimeout?: () => void };

/** Waits for the answer until the timeout: after that, the user goes on without the point's city. */
export const settleGeocode = async (
  run: () => Promise<unknown>,
  { timeoutMs = GEOCODE_TIMEOUT_MS, onTimeout }: Options = {},
): Promise<GeocodeOutcome> => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<GeocodeOutcome>((resolve) => {
    timer = setTimeout(() => {
      // Before `onTimeout`, which cancels the request: its failure would be the outcome otherwise.
      resolve({ kind: 'timeout' });
      onTimeout?.();
    }, timeoutMs);
  });
  const answered = run().then(geocodeOutcomeOfResult, geocodeOutcomeOfError);
  return Promise.race([answered, late]).finally(() => clearTimeout(timer));
};

/** Why there is no city; null when there is one. */
export const geocodeFailureReason = (outcome: GeocodeOutcome) => {
  if (outcome.kind !== 'place') return outcome.kind;
  return outcome.city ? null : 'unknown';
};

type Reader = { gender: ReaderGender; cityUnknown: string; formatting: PluralFormatting };

export const geocodeProblemMessage = (
  outcome: GeocodeOutcome,
  { gender, cityUnknown, formatting }: Reader,
): string | null => {
  if (outcome.kind !== 'rate_limited') return geocodeFailureReason(outcome) && cityUnknown;
  const { after, wait } = pickForReader(GEOCODE_RATE_LIMITED_COPY, gender);
  return rateLimitedMessage(outcome.retryAfterSeconds, formatting, {
    rateLimitedWait: wait,
    rateLimitedAfter: (time) => after.replace('{wait}', time),
  });
};
