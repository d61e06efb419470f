import { CODE_PAGE_MS } from '@quorvelane/domain/codeTimes';

/** What to say instead of sending a code that is entered long after the page asked for one. */
export const refuseLateCode = (askedAt: number): string | undefined =>
  Date.now() - askedAt > CODE_PAGE_MS ? 'مضى وقت طويل على طلب الرمز. يرجى الرجوع وطلب رمز جديد.' : undefined;
