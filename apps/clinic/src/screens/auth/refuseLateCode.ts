import { MINUTE_MS } from '@quorvelane/domain/durations';

/**
 * Less than the half hour for which the server remembers who asked for a code. Whoever had to make do with one that was
 * sent to others before is forgotten some minutes earlier.
 */
const LATE_AFTER_MS = 20 * MINUTE_MS;

/**
 * What to say instead of sending a code that is entered long after the page asked for one. That one is over, and the
 * newer may come from a stranger's sign-up with the same contact: it would open an account that has his password.
 */
export const refuseLateCode = (askedAt: number): string | undefined =>
  Date.now() - askedAt > LATE_AFTER_MS ? 'مضى وقت طويل على طلب الرمز. يرجى الرجوع وطلب رمز جديد.' : undefined;
