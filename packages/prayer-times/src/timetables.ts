import type { Temporal } from 'temporal-polyfill';
import { type Coordinates, PRAYERS } from './prayers.ts';
import { PUBLISHED_TIMETABLES, type ReferenceCity } from './timetableCountries.ts';

/** Changes with the timetables, so that devices download them again. */
export const TIMETABLE_DATA_VERSION = '1';

export const TIMETABLE_COUNTRIES: readonly string[] = Object.keys(PUBLISHED_TIMETABLES);

/** Hours ahead of UTC of the times in a country's timetables; they know no summer time. */
export const timetableBaseUtcOffset = (country: string): number | undefined =>
  PUBLISHED_TIMETABLES[country]?.baseUtcOffset;

export const referenceCities = (country: string): readonly ReferenceCity[] =>
  PUBLISHED_TIMETABLES[country]?.cities ?? [];

const EARTH_RADIUS_KM = 6371;
const radians = (degrees: number) => (degrees * Math.PI) / 180;

export const distanceKm = (from: Coordinates, to: Coordinates): number => {
  const [north, east] = [radians(to.latitude - from.latitude), radians(to.longitude - from.longitude)];
  const chord =
    Math.sin(north / 2) ** 2 +
    Math.cos(radians(from.latitude)) * Math.cos(radians(to.latitude)) * Math.sin(east / 2) ** 2;
  return 2 * EARTH_RADIUS_KM * Math.asin(Math.sqrt(chord));
};

/** The city of the country whose timetable holds at a place, with its position among the country's cities. */
export const nearestReferenceCity = (country: string, place: Coordinates) =>
  referenceCities(country)
    .map((city, cityIndex) => ({ city, cityIndex, distance: distanceKm(place, city) }))
    .sort((one, other) => one.distance - other.distance)[0];

/** In characters; a timetable has nothing between its times. */
export const TIME_WIDTH = 4;
export const DAY_WIDTH = PRAYERS.length * TIME_WIDTH;

/** The times of a date as a timetable has them: six texts such as "0512", in the order of `PRAYERS`. */
export const lookupTimetableIn = (
  months: readonly string[],
  { month, day }: Pick<Temporal.PlainDate, 'month' | 'day'>,
): string[] | undefined => {
  const days = months[month - 1] ?? '';
  // A timetable may be that of a year without a 29 February.
  const isMissingLeapDay = month === 2 && day === 29 && days.length < day * DAY_WIDTH;
  const start = (isMissingLeapDay ? day - 2 : day - 1) * DAY_WIDTH;
  const times = PRAYERS.map((_, index) => days.slice(start + index * TIME_WIDTH, start + (index + 1) * TIME_WIDTH));
  return times.every((time) => /^\d{4}$/.test(time)) ? times : undefined;
};
