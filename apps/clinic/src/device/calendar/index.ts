/*
 * Reads the first calendar and the first language of the device, with null or "en-US" for what is
 * missing.
 */
import { getCalendars, getLocales } from 'expo-localization';
import type { Calendar } from './Calendar';

export type { Calendar };

export const readCalendar = (): Calendar => {
  const calendar = getCalendars()[0];
  const language = getLocales()[0];
  // May be null, which must stay distinct from false: false means "h12", null means unknown.
  const uses24 = calendar?.uses24hourClock;
  return {
    timeZone: calendar?.timeZone ?? null,
    hourCycle: typeof uses24 === 'boolean' ? (uses24 ? 'h23' : 'h12') : null,
    region: language?.regionCode ?? null,
    locale: language?.languageTag ?? 'en-US',
  };
};
