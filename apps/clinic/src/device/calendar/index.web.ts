import type { Calendar } from './Calendar';

export type { Calendar };

/** As the browser has it: `Intl.DateTimeFormat` may later go by the time of a clinic elsewhere. */
const { DateTimeFormat } = Intl;

/**
 * A browser tells its zone and its languages, but neither its owner's country nor whether they read a 24-hour clock.
 */
export const readCalendar = (): Calendar => ({
  timeZone: new DateTimeFormat().resolvedOptions().timeZone ?? null,
  hourCycle: null,
  region: null,
  locale: globalThis.navigator?.language || 'en-US',
});
