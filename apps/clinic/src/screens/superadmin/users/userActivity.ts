/*
 * Turns the time of the last activity into a text and a flag for inactivity.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { formatDaysAr } from '#/utils/arabicCounts';

export const INACTIVE_AFTER_DAYS = 7;

export type UserActivity = { inactive: boolean; text: string };

/** When an account was last active, in whole days of 24 hours. */
export const userActivity = (lastActivity: Date | null, now: Date, locale: string): UserActivity => {
  if (!lastActivity) return { inactive: true, text: 'لا نشاط مسجّل' };
  const elapsedMs = now.getTime() - lastActivity.getTime();
  // Rounds down, so 47 hours are one day. The flag below compares milliseconds instead, and turns
  // true just after day seven.
  const days = Math.floor(elapsedMs / DAY_MS);
  return {
    inactive: elapsedMs > INACTIVE_AFTER_DAYS * DAY_MS,
    text: days < 1 ? 'آخر نشاط اليوم' : `آخر نشاط منذ ${formatDaysAr(days, locale)}`,
  };
};
