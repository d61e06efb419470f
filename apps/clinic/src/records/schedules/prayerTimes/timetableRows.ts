/*
 * Converts timetables between their two forms: one string a month, in which each day and each time
 * has a fixed width, and one database row a day. `PRAYERS` sets the order of the times in both
 * directions, so a text that is split and joined comes out unchanged.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { DAY_WIDTH, PRAYERS, TIME_WIDTH, TIMETABLE_DATA_VERSION } from '@quorvelane/prayer-times/core';
import type { Selectable } from 'kysely';

export type PrayerTimetableRow = Selectable<ClinicDatabase['prayer_timetables']>;
export type PrayerTimetableDayRow = Selectable<ClinicDatabase['prayer_timetable_days']>;

const DAYS_OF_MONTHS = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];
const DAYS_OF_SHORT_FEBRUARY = 28;

/** The id contains the version of the data, so that rows of an older one are never taken for current ones. */
export const timetableId = (country: string, cityIndex: number) => `${country}:${cityIndex}:${TIMETABLE_DATA_VERSION}`;

export const monthsToDays = (id: string, months: readonly string[]) =>
  months.flatMap((days, monthIndex) =>
    Array.from({ length: Math.floor(days.length / DAY_WIDTH) }, (_, dayIndex) => {
      const time = (prayer: (typeof PRAYERS)[number]) => {
        // With 24 characters a day and 4 a time, `asr` of the second day starts at 1 * 24 + 3 * 4
        // = 36.
        const start = dayIndex * DAY_WIDTH + PRAYERS.indexOf(prayer) * TIME_WIDTH;
        return days.slice(start, start + TIME_WIDTH);
      };
      return {
        id: `${id}:${monthIndex + 1}-${dayIndex + 1}`,
        timetable_id: id,
        month: monthIndex + 1,
        day: dayIndex + 1,
        fajr: time('fajr'),
        sunrise: time('sunrise'),
        dhuhr: time('dhuhr'),
        asr: time('asr'),
        maghrib: time('maghrib'),
        isha: time('isha'),
      };
    }),
  );

type StoredDay = Omit<PrayerTimetableDayRow, 'id' | 'timetable_id'>;

/** Reverses `monthsToDays`, without incomplete days. */
export const daysToMonths = (rows: readonly StoredDay[]): string[] => {
  const months = DAYS_OF_MONTHS.map(() => '');
  // Sorting by day alone is enough, since the loop appends each row to its own month. `filter` has
  // made a new array, so the caller's rows keep their order.
  const whole = rows
    .filter((row) => row.month && row.day && PRAYERS.every((prayer) => row[prayer]?.length === TIME_WIDTH))
    .sort((one, other) => Number(one.day) - Number(other.day));
  for (const row of whole) {
    const index = Number(row.month) - 1;
    // Ignores months outside 1 to 12: month 13 would give index 12, which the array lacks.
    if (index in months) months[index] += PRAYERS.map((prayer) => row[prayer]).join('');
  }
  return months;
};

export const isCompleteTimetable = (months: readonly string[]) =>
  months.length === DAYS_OF_MONTHS.length &&
  months.every((days, index) => {
    // Not rounded, so that part of a day matches no count: 31 days and 4 characters give 748 / 24,
    // about 31.17.
    const count = days.length / DAY_WIDTH;
    return count === DAYS_OF_MONTHS[index] || (index === 1 && count === DAYS_OF_SHORT_FEBRUARY);
  });
