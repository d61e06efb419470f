/** Conferences and holidays in somebody's own calendar. */
export const LONGEST_EVENT_MS = 60 * 86_400_000;

export const TOO_LONG_ERROR = 'لا تزيد مدة الموعد على يوم كامل';
