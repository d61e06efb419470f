export * from './getPrayerTimes.ts';
export * from './methods.ts';
export * from './prayers.ts';
export * from './sun.ts';
export * from './timetables.ts';
