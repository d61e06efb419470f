import { observable } from '@legendapp/state';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { appState } from '#/device/appState';
import { type Calendar, readCalendar } from '#/device/calendar';
import { correctLocalTime, loadLocalClock } from '#/device/localTime';
import { createLogger } from '../logging/createLogger';
import { deviceStorage } from '../storage/persisted';
import { isClinicElsewhere$ } from './isClinicElsewhere';

const logger = createLogger('localTime');

const calendar = readCalendar();

/**
 * The IANA name of the zone of all local time: that of the open clinic, and else the device's. It may change while the
 * application runs. So nobody keeps a formatter: `useLocale` gives new ones. A list whose days begin at midnight has the
 * zone among its keys.
 */
export const timeZone$ = observable<Calendar['timeZone']>(calendar.timeZone);
/** The clock that the device's owner reads; null when the device doesn't say. */
export const hourCycle$ = observable<Calendar['hourCycle']>(calendar.hourCycle);
export const systemLocale$ = observable<string>(calendar.locale);

const readToday = () => {
  const now = new Date();
  return new Date(Date.UTC(now.getFullYear(), now.getMonth(), now.getDate())).toISOString().slice(0, 10);
};

/** Today's date, as "2026-12-24": it changes at midnight, and on a journey. */
export const today$ = observable(readToday());

export const readMinute = () => Math.floor(Date.now() / MINUTE_MS) * MINUTE_MS;

/** The moment at which the minute began that the clocks show. */
export const minute$ = observable(readMinute());

const CLINIC_ZONE = 'clinicTimeZone';
/** The zone of the clinic that is open, or was last: what runs without a screen, as a phone's widget, needs it, too. */
let clinicZone = deviceStorage.getString(CLINIC_ZONE) ?? null;

type LocalClock = Awaited<ReturnType<typeof loadLocalClock>>;
let localClock: LocalClock | undefined;
let loading: Promise<void> | undefined;
const TRY_AGAIN_AFTER_MS = 30_000;

const follow = () => {
  const { timeZone: deviceZone, hourCycle, locale } = readCalendar();
  const otherZone = clinicZone === deviceZone ? null : clinicZone;
  if (otherZone && !localClock) loading ??= openLocalClock();
  const isElsewhere = otherZone !== null && localClock?.hasOtherTime(otherZone, deviceZone) === true;
  const timeZone = isElsewhere ? otherZone : deviceZone;
  if (timeZone !== timeZone$.peek()) {
    if (localClock) localClock.moveLocalTime(isElsewhere ? otherZone : null, deviceZone);
    else correctLocalTime(timeZone);
  }
  timeZone$.set(timeZone);
  isClinicElsewhere$.set(isElsewhere);
  hourCycle$.set(hourCycle);
  systemLocale$.set(locale);
  today$.set(readToday());
  minute$.set(readMinute());
};

const openLocalClock = async () => {
  try {
    localClock = await loadLocalClock();
    follow();
  } catch (error) {
    // Without a network, a browser may not have it yet.
    logger.warn('The clinic’s time cannot be shown yet', error);
    setTimeout(() => {
      loading = undefined;
    }, TRY_AGAIN_AFTER_MS);
  }
};

/**
 * Makes local time that of the open clinic, whose appointments and working hours mean its own clocks. Resolves once it
 * is; without a network, a browser that is new abroad stays with its own time until there is one.
 */
export const followClinic = async (timeZone: string | null) => {
  clinicZone = timeZone;
  if (timeZone) deviceStorage.set(CLINIC_ZONE, timeZone);
  else deviceStorage.remove(CLINIC_ZONE);
  follow();
  await loading;
};

const LOOK_EVERY_MS = 1_000;

/** Follows the device's clock, and its settings for language and time zone. Called once, at start. */
export const startDeviceLocale = () => {
  correctLocalTime(timeZone$.peek());
  // Not at once: no code can be loaded before the first file has run.
  setTimeout(follow);
  appState.subscribe((state) => {
    if (state === 'active') follow();
  });
  // Somebody may travel while the application is open, and no browser reports a new time zone.
  setInterval(() => {
    if (appState.current() === 'active') follow();
  }, LOOK_EVERY_MS);
};
