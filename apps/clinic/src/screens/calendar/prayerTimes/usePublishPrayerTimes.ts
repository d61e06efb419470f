import { useEffect } from 'react';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';
import { prayerTimesLocation$ } from './calendarPrayers';

/** Shows the prayer times of a place in the calendar while the screen is mounted. */
export const usePublishPrayerTimes = (location: PrayerLocation | null) =>
  useEffect(() => {
    prayerTimesLocation$.set(location);
    return () => prayerTimesLocation$.set(null);
  }, [location]);
