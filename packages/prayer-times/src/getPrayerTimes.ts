import { Coordinates as AdhanCoordinates, HighLatitudeRule, PrayerTimes } from 'adhan';
import { Temporal } from 'temporal-polyfill';
import { CALCULATION_METHODS, isTimetableMethod, type MethodId, methodForCountry } from './methods.ts';
import { type Coordinates, PRAYERS, type Prayer } from './prayers.ts';
import { SolarDay } from './sun.ts';
import { lookupTimetableIn, nearestReferenceCity, timetableBaseUtcOffset } from './timetables.ts';

export type TimetableSource = {
  /** The 12 months of a reference city, if they are there. */
  months: (country: string, cityIndex: number) => readonly string[] | undefined;
};

export type PrayerTimesOptions = { country: string; timeZone: string; timetables: TimetableSource };
export type PrayerTimesOfDay = Readonly<Record<Prayer, Temporal.Instant>>;

/** The times stand in a timetable that the source does not have. */
export class TimetableUnavailableError extends Error {
  override name = 'TimetableUnavailableError';
}

/** The sun does not rise or set there on that day. */
export class PolarDayNightError extends RangeError {
  override name = 'PolarDayNightError';
}

const ofDay = (timeOf: (prayer: Prayer, index: number) => number) =>
  Object.fromEntries(
    PRAYERS.map((prayer, index) => [prayer, Temporal.Instant.fromEpochMilliseconds(timeOf(prayer, index))]),
  ) as PrayerTimesOfDay;

const published = (date: Temporal.PlainDate, place: Coordinates, { country, timetables }: PrayerTimesOptions) => {
  const nearest = nearestReferenceCity(country, place);
  const months = nearest && timetables.months(country, nearest.cityIndex);
  const times = months && lookupTimetableIn(months, date);
  if (!times) throw new TimetableUnavailableError(`No timetable of ${country} for ${date}`);
  const offset = timetableBaseUtcOffset(country) ?? 0;
  return ofDay((_, index) => {
    const time = times[index] ?? '';
    const minutes = Number(time.slice(0, 2)) * 60 + Number(time.slice(2)) - offset * 60;
    return Date.UTC(date.year, date.month - 1, date.day, 0, minutes);
  });
};

const hijriMonth = new Intl.DateTimeFormat('en-u-ca-islamic-umalqura-nu-latn', { month: 'numeric', timeZone: 'UTC' });
/** Not every device knows the calendar. */
const knowsHijri = hijriMonth.resolvedOptions().calendar === 'islamic-umalqura';
const isRamadan = ({ year, month, day }: Temporal.PlainDate) =>
  knowsHijri && Number.parseInt(hijriMonth.format(Date.UTC(year, month - 1, day, 12)), 10) === 9;

/** In Ramadan people get half an hour more to break their fast. */
const RAMADAN_ISHA_DELAY_MINUTES = 30;

const calculated = (
  method: Exclude<MethodId, 'timetable'>,
  date: Temporal.PlainDate,
  place: Coordinates,
  { timeZone }: PrayerTimesOptions,
) => {
  // Near the date line clocks may be a day ahead of the sun, as in Samoa.
  const noon = Temporal.Instant.fromEpochMilliseconds(new SolarDay(date, place).transit);
  const solarDate = date.add(noon.toZonedDateTimeISO(timeZone).toPlainDate().until(date));

  const coordinates = new AdhanCoordinates(place.latitude, place.longitude);
  const parameters = CALCULATION_METHODS[method]();
  parameters.highLatitudeRule = HighLatitudeRule.recommended(coordinates);
  if (method === 'ummAlQura' && isRamadan(date)) parameters.adjustments.isha = RAMADAN_ISHA_DELAY_MINUTES;
  const times = new PrayerTimes(
    coordinates,
    new Date(solarDate.year, solarDate.month - 1, solarDate.day, 12),
    parameters,
  );
  if (PRAYERS.some((prayer) => Number.isNaN(times[prayer].getTime()))) {
    throw new PolarDayNightError(`The sun does not rise and set on ${date} at ${place.latitude}, ${place.longitude}`);
  }
  return ofDay((prayer) => times[prayer].getTime());
};

/** The times of a local date, by the given method or else by the one that is followed in the country. */
export const getPrayerTimesWith = (
  { method }: { method?: MethodId },
  date: Temporal.PlainDate,
  place: Coordinates,
  options: PrayerTimesOptions,
): PrayerTimesOfDay => {
  const followed = method ?? methodForCountry(options.country);
  return isTimetableMethod(followed) ? published(date, place, options) : calculated(followed, date, place, options);
};

export const getPrayerTimes = (date: Temporal.PlainDate, place: Coordinates, options: PrayerTimesOptions) =>
  getPrayerTimesWith({}, date, place, options);
