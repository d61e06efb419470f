import { observable } from '@legendapp/state';
import { userSetting$ } from '#/library/storage/userSetting';
import type { PrayerLocation } from '#/records/schedules/prayerTimes/prayerLocation';

/** Whether the user wants to see them in the calendar. */
export const showPrayerTimes$ = userSetting$('calendar.weekView.showPrayerTimes', false);

/** Where the prayers are that the calendar shows now; null while it shows none. */
export const prayerTimesLocation$ = observable<PrayerLocation | null>(null);
