/*
 * Finds out which published timetable a place needs, reads it from the device's database and
 * fetches it on demand. Callers take the location first, query the days by its id and let
 * `loadTimetable` judge them; if that gives undefined, `obtainTimetable` fills the database. It
 * resolves to nothing, so the new days reach callers through the query.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { nearestReferenceCity } from '@quorvelane/prayer-times/core';
import type { Kysely } from 'kysely';
import { ofSystem } from '#/library/data/ofSystem';
import { downloadTimetable } from './downloadTimetable';
import type { LoadedTimetable, PrayerLocation } from './prayerLocation';
import { daysToMonths, isCompleteTimetable, type PrayerTimetableDayRow, timetableId } from './timetableRows';

type Db = Kysely<ClinicDatabase>;
type TimetableLocation = Omit<LoadedTimetable, 'months'>;

/** The published timetable for a place; undefined where prayer times are calculated. */
export const timetableLocationOf = (place: PrayerLocation): TimetableLocation | undefined => {
  const nearest = nearestReferenceCity(place.country, place);
  if (!nearest) return undefined;
  const { cityIndex } = nearest;
  return { id: timetableId(place.country, cityIndex), country: place.country, cityIndex };
};

export const createBuildTimetableDaysQuery = (id: string) => (db: Db) =>
  db.selectFrom('prayer_timetable_days').selectAll().where('timetable_id', '=', id);

/** The timetable from its stored days; undefined if some are missing. */
export const loadTimetable = (
  location: TimetableLocation,
  days: readonly PrayerTimetableDayRow[],
): LoadedTimetable | undefined => {
  const months = daysToMonths(days);
  return isCompleteTimetable(months) ? { ...location, months } : undefined;
};

const runningDownloads = ofSystem(() => new Map<string, Promise<void>>());

const download = async (db: Db, location: TimetableLocation) => {
  await downloadTimetable(db, location.country, location.cityIndex);
  const days = await createBuildTimetableDaysQuery(location.id)(db).execute();
  // The rows are already committed here, so a reply that lacks days rejects but leaves the days it
  // had in the database.
  if (!loadTimetable(location, days)) throw new Error(`The server's timetable ${location.id} lacks days`);
};

/** Downloads a timetable. Simultaneous calls for the same one share the download. */
export const obtainTimetable = (db: Db, location: TimetableLocation): Promise<void> => {
  const running = runningDownloads(db);
  // The entry goes on success and on failure alike, so a later call starts a new download instead
  // of receiving an old rejection. `finally` runs asynchronously, hence after the `set` below.
  const current = running.get(location.id) ?? download(db, location).finally(() => running.delete(location.id));
  running.set(location.id, current);
  return current;
};
