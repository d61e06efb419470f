import type { Calendar } from './Calendar';

export type { Calendar };

/**
 * A browser tells its zone and its languages, but neither its owner's country nor whether they read a 24-hour clock.
 */
export const readCalendar = (): Calendar => ({
  timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone ?? null,
  hourCycle: null,
  region: null,
  locale: globalThis.navigator?.language || 'en-US',
});
