import type { Calendar } from './Calendar';

export type { Calendar };

/** A browser tells its zone and its languages, but not whether its owner reads a 24-hour clock. */
export const readCalendar = (): Calendar => ({
  timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone ?? null,
  hourCycle: null,
  locale: globalThis.navigator?.language || 'en-US',
});
