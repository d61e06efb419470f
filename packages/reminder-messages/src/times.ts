import { Temporal } from 'temporal-polyfill';

/*
 * All times are the clinic's: a patient reads the hour that the clock on its wall will show. Instants are milliseconds
 * since the epoch.
 */

const FALLBACK_ZONE = 'Asia/Damascus';
const FALLBACK_LOCALE = 'ar-SY';

type ClinicTimes = {
  /** An IANA name. */
  orgTimezone?: string | null;
  orgLocale?: string | null;
};
/** How the clinic's own clock and calendar write a time. */
export type ClinicClock = ClinicTimes & { hourCycle?: string | null };

/** An Arabic locale with a region, its own digits and the Gregorian calendar. */
export const messageLocale = (orgLocale?: string | null): string => {
  const [tag = ''] = (orgLocale ?? '').replace('_', '-').split('-u-');
  return `${/^ar-[A-Za-z]{2}$/.test(tag) ? tag : FALLBACK_LOCALE}-u-ca-gregory`;
};

const formatters = new Map<string, Intl.DateTimeFormat>();

/** A cache: making a formatter takes longer than all else about a message, and a clinic may send hundreds at once. */
const formatterOf = (locale: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat => {
  const key = JSON.stringify([locale, options]);
  const formatter = formatters.get(key) ?? new Intl.DateTimeFormat(locale, options);
  formatters.set(key, formatter);
  return formatter;
};

const isZone = (name: string): boolean => {
  try {
    formatterOf('en', { timeZone: name });
    return true;
  } catch {
    return false;
  }
};

/** Replaces an unknown zone: it must hold up neither the messages of other clinics nor the backups of its own. */
export const zoneOf = (orgTimezone?: string | null): string =>
  orgTimezone && isZone(orgTimezone) ? orgTimezone : FALLBACK_ZONE;

const dayOf = (instant: number, timeZone: string): Temporal.PlainDate =>
  Temporal.Instant.fromEpochMilliseconds(instant).toZonedDateTimeISO(timeZone).toPlainDate();

const fullDate = (instant: number, timeZone: string, orgLocale?: string | null): string =>
  formatterOf(messageLocale(orgLocale), {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    timeZone,
  }).format(instant);

/** The first hour of each part of the day, latest first. */
const DAY_PERIODS = [
  [18, 'مساءً'],
  [15, 'عصرًا'],
  [12, 'ظهرًا'],
  [6, 'صباحًا'],
  [0, 'فجرًا'],
] as const;

type Formatted = ClinicClock & { instant: number };

/** "١٠:٣٠ صباحًا", or "١٠:٣٠" where the clinic counts 24 hours. */
export const formatClockTime = ({ instant, orgTimezone, orgLocale, hourCycle }: Formatted): string => {
  const timeZone = zoneOf(orgTimezone);
  const { hour } = Temporal.Instant.fromEpochMilliseconds(instant).toZonedDateTimeISO(timeZone);
  const period = DAY_PERIODS.find(([first]) => hour >= first)?.[1] ?? '';
  return formatterOf(messageLocale(orgLocale), {
    hour: 'numeric',
    minute: 'numeric',
    hourCycle: hourCycle === 'h24' ? 'h23' : 'h12',
    timeZone,
  })
    .formatToParts(instant)
    .map(({ type, value }) => (type === 'dayPeriod' ? period : value))
    .join('')
    .trim();
};

type Appointment = ClinicClock & {
  startsAt: number;
  now: number;
  logger?: { warn(message: string): void };
};

/** Day and hour of an appointment as a message names them. */
export const formatAppointmentForMessage = ({
  startsAt,
  now,
  logger,
  ...clinic
}: Appointment): { date: string; time: string } => {
  if (!clinic.orgTimezone) logger?.warn('reminder_org_timezone_missing: falling back to Asia/Damascus');
  const timeZone = zoneOf(clinic.orgTimezone);
  const date = fullDate(startsAt, timeZone, clinic.orgLocale);
  const isTomorrow = dayOf(startsAt, timeZone).equals(dayOf(now, timeZone).add({ days: 1 }));
  return { date: isTomorrow ? `غد ${date}` : date, time: formatClockTime({ ...clinic, instant: startsAt }) };
};

/** The day on which a message was sent, as a chat shows it. */
export const relativeDayLabel = ({
  now,
  instant,
  orgTimezone,
  orgLocale,
}: ClinicTimes & { now: number; instant: number }): string => {
  const timeZone = zoneOf(orgTimezone);
  const today = dayOf(now, timeZone);
  const day = dayOf(instant, timeZone);
  if (day.equals(today)) return 'اليوم';
  return day.equals(today.subtract({ days: 1 })) ? 'أمس' : fullDate(instant, timeZone, orgLocale);
};

type Sample = Pick<ClinicTimes, 'orgTimezone'> & { now: number; daysAhead: number; hour: number; minute: number };

/** When the clinic's clock shows this hour, so many days from today. */
export const sampleAppointmentInstant = ({ now, orgTimezone, daysAhead, hour, minute }: Sample): number => {
  const timeZone = zoneOf(orgTimezone);
  return dayOf(now, timeZone)
    .add({ days: daysAhead })
    .toZonedDateTime({ timeZone, plainTime: new Temporal.PlainTime(hour, minute) }).epochMilliseconds;
};
