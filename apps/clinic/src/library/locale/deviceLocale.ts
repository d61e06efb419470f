import { observable } from '@legendapp/state';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { appState } from '#/device/appState';
import { type Calendar, readCalendar } from '#/device/calendar';
import { correctLocalTime } from '#/device/localTime';

const calendar = readCalendar();

/**
 * The IANA name of the device's time zone, which may change while the application runs. So nobody keeps a formatter:
 * `useLocale` gives new ones. A list whose days begin at midnight has the zone among its keys.
 */
export const timeZone$ = observable<Calendar['timeZone']>(calendar.timeZone);
/** The clock that the device's owner reads; null when the device doesn't say. */
export const hourCycle$ = observable<Calendar['hourCycle']>(calendar.hourCycle);
export const systemLocale$ = observable<string>(calendar.locale);

const readToday = () => {
  const now = new Date();
  return new Date(Date.UTC(now.getFullYear(), now.getMonth(), now.getDate())).toISOString().slice(0, 10);
};

/** The date on the device's calendar, as "2026-12-24": it changes at midnight, and on a journey. */
export const today$ = observable(readToday());

export const readMinute = () => Math.floor(Date.now() / MINUTE_MS) * MINUTE_MS;

/** The moment at which the minute began that the clocks show. */
export const minute$ = observable(readMinute());

const follow = () => {
  const { timeZone, hourCycle, locale } = readCalendar();
  if (timeZone !== timeZone$.peek()) correctLocalTime(timeZone);
  timeZone$.set(timeZone);
  hourCycle$.set(hourCycle);
  systemLocale$.set(locale);
  today$.set(readToday());
  minute$.set(readMinute());
};

const LOOK_EVERY_MS = 1_000;

/** Follows the device's clock, and its settings for language and time zone. Called once, at start. */
export const startDeviceLocale = () => {
  correctLocalTime(timeZone$.peek());
  appState.subscribe((state) => {
    if (state === 'active') follow();
  });
  // Somebody may travel while the application is open, and no browser reports a new time zone.
  setInterval(() => {
    if (appState.current() === 'active') follow();
  }, LOOK_EVERY_MS);
};
