import * as localClock from './localClock';

export const { correctLocalTime } = localClock;

/** What moves local time to another zone than the device's. */
export const loadLocalClock = async () => localClock;
