/** The six times of a day, in the order in which timetables list them. */
export const PRAYERS = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;
export type Prayer = (typeof PRAYERS)[number];

/** In degrees. */
export type Coordinates = { latitude: number; longitude: number };
