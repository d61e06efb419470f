/** A timetable as it lies on the device: 12 months, each the days in their order, 24 characters a day. */
export type LoadedTimetable = { id: string; country: string; cityIndex: number; months: readonly string[] };

/** A place for which prayer times are wanted. */
export type PrayerLocation = {
  country: string;
  timeZone: string;
  latitude: number;
  longitude: number;
  /** Needed for countries that publish one. */
  timetable?: LoadedTimetable;
};

export type ClinicPrayerLocation =
  | { known: false; reason: 'no_country' | 'no_time_zone' | 'no_city' }
  | (Omit<PrayerLocation, 'timetable'> & { known: true; source: 'coordinates' | 'city' });
