/*
 * Fetches one city's timetable from the server and swaps it into the database within one
 * transaction. The version is compared before anything is written, and an error inside the
 * transaction rolls back deletions and inserts together, so the former rows survive either
 * failure. Whoever catches the error can ask `isPermanentDownloadError` whether another attempt
 * makes sense.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { TIMETABLE_DATA_VERSION } from '@quorvelane/prayer-times/core';
import type { Kysely } from 'kysely';
import { refusalCode } from '#/library/api/refusalCode';
import { trpc } from '#/library/api/trpc';
import { monthsToDays, timetableId } from './timetableRows';

const DAYS_PER_INSERT = 50;

/** Server and application have different versions of the data, so trying again is useless. */
export class TimetableVersionMismatchError extends Error {
  override name = 'TimetableVersionMismatchError';
}

/**
 * Refusals that the same request would meet again. Other codes, and errors without one, count as
 * temporary.
 */
const PERMANENT_CODES = ['NOT_FOUND', 'BAD_REQUEST'];

export const isPermanentDownloadError = (error: unknown): boolean =>
  error instanceof TimetableVersionMismatchError || PERMANENT_CODES.includes(refusalCode(error) ?? '');

/** Downloads a timetable, replaces the device's former one by it, and removes those of other versions. */
export const downloadTimetable = async (
  db: Kysely<ClinicDatabase>,
  country: string,
  cityIndex: number,
): Promise<void> => {
  const { version, months, city, baseUtcOffset } = await trpc.prayerTimes.timetable.query({ country, cityIndex });
  if (version !== TIMETABLE_DATA_VERSION) {
    throw new TimetableVersionMismatchError(`Server timetables are ${version}, this app's ${TIMETABLE_DATA_VERSION}`);
  }
  const id = timetableId(country, cityIndex);
  const days = monthsToDays(id, months);
  await db.transaction().execute(async (transaction) => {
    const outdated = await transaction
      .selectFrom('prayer_timetables')
      .select('id')
      .where((is) => is.or([is('id', '=', id), is('data_version', '!=', TIMETABLE_DATA_VERSION)]))
      .execute();
    // The id itself is listed even if no timetable row has it: days stored under it without such a
    // row are deleted too, and the `in` list is never empty.
    const ids = [id, ...outdated.map((row) => row.id)];
    await transaction.deleteFrom('prayer_timetable_days').where('timetable_id', 'in', ids).execute();
    await transaction.deleteFrom('prayer_timetables').where('id', 'in', ids).execute();
    // A leap year's 366 days take seven inserts of 50 and one of 16. With ten values a row, no
    // statement binds more than 500.
    for (let start = 0; start < days.length; start += DAYS_PER_INSERT) {
      await transaction
        .insertInto('prayer_timetable_days')
        .values(days.slice(start, start + DAYS_PER_INSERT))
        .execute();
    }
    await transaction
      .insertInto('prayer_timetables')
      .values({
        id,
        country: country as never,
        city_index: cityIndex,
        city_name: city.name,
        latitude: city.latitude,
        longitude: city.longitude,
        base_utc_offset: baseUtcOffset,
        data_version: TIMETABLE_DATA_VERSION,
        downloaded_at: new Date().toISOString(),
      })
      .execute();
  });
};
