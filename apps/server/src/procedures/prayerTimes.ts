import { isCountryCode } from '@quorvelane/domain/countries';
import { z } from 'zod';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';

/** What a country publishes as the times of each day, for one of its cities. */
export type PublishedTimetable = {
  version: string;
  /** The 12 months, each the days in their order: six times of four digits a day, from fajr to isha. */
  months: string[];
  city: { name: string; latitude: number; longitude: number };
  /** The offset from UTC in which the times are given, in hours, the same all year round. */
  baseUtcOffset: number;
};

export const prayerTimesRouter = router({
  timetable: signedIn
    .input(z.object({ country: z.string().refine(isCountryCode), cityIndex: z.number().int().nonnegative() }))
    .query((): PublishedTimetable => {
      // No country's timetables are here yet, and devices ask for none: they calculate the times.
      throw new ApiError('NOT_FOUND');
    }),
});
