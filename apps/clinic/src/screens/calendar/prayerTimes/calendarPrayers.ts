import { observable } from '@legendapp/state';
import { userSetting$ } from '#/library/storage/userSetting';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';

/** Whether the user has switched on prayer times in the calendar. */
export const showPrayerTimes$ = userSetting$('calendar.weekView.showPrayerTimes', false);

/** The place whose prayer times the calendar shows; null while it shows none. */
export const prayerTimesLocation$ = observable<PrayerLocation | null>(null);
