/** Browsers know what the clocks showed in each year. */
export const correctLocalTime = (_timeZone: string | null) => {};

/** What moves local time to another zone than the device's: few browsers are abroad, so the others don't load it. */
export const loadLocalClock = () => import('./localClock');
