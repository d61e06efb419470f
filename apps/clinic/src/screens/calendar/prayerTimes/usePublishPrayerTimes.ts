import { useEffect } from 'react';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';
import { prayerTimesLocation$ } from './calendarPrayers';

/** Shows the prayers of a place in the calendar, for as long as the screen stands. */
export const usePublishPrayerTimes = (location: PrayerLocation | null) =>
  useEffect(() => {
    prayerTimesLocation$.set(location);
    return () => prayerTimesLocation$.set(null);
  }, [location]);
