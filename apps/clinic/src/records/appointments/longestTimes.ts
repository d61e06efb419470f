import { DAY_MS } from '@quorvelane/domain/durations';

/** Events of a member's own calendar may be conferences and holidays. */
export const LONGEST_EVENT_MS = 60 * DAY_MS;

export const TOO_LONG_ERROR = 'لا تزيد مدة الموعد على يوم كامل';
