/** Browsers know what the clocks showed in each year. */
export const correctLocalTime = (_timeZone: string | null) => {};
