import { rateLimitedMessage } from './locale/retryAfterPhrase';

/**
 * As the pages on which people sign in write numbers. Failures are explained far from any screen: a clinic's own choice
 * of digits isn't known here.
 */
const LOCALE = 'ar-SY';

/** The wait that a refusal of the sign-in service names: "… only request this after 42 seconds". */
export const namedSeconds = (refusal: string): number | undefined => {
  const seconds = /\b(?:after|in) (\d+) seconds?\b/i.exec(refusal)?.[1];
  return seconds ? Number(seconds) : undefined;
};

/** Says that there were too many tries, and how long to wait where the server has named it. */
export const tooManyTriesMessage = (seconds: number | undefined): string =>
  rateLimitedMessage(
    seconds,
    // Made here, not at the start: phones learn only then to count in Arabic.
    { pluralRules: new Intl.PluralRules(LOCALE), formatNumber: new Intl.NumberFormat(LOCALE).format },
    {
      rateLimitedWait: 'محاولات كثيرة خلال وقت قصير. يرجى الانتظار قليلًا ثم إعادة المحاولة.',
      rateLimitedAfter: (wait) => `محاولات كثيرة خلال وقت قصير. يرجى إعادة المحاولة بعد ${wait}.`,
    },
  );
