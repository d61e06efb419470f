import { DAY_MS } from '@quorvelane/domain/durations';

/** Conferences and holidays in somebody's own calendar. */
export const LONGEST_EVENT_MS = 60 * DAY_MS;

export const TOO_LONG_ERROR = 'لا تزيد مدة الموعد على يوم كامل';
