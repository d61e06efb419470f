import { Temporal } from 'temporal-polyfill';
import { moveLocalTime } from '#/device/localTime/localClock';

const home = Intl.DateTimeFormat().resolvedOptions().timeZone;
const EngineDate = Date;
const EngineFormat = Intl.DateTimeFormat;
const methods = Object.getOwnPropertyDescriptors(Date.prototype);
const now = Object.getOwnPropertyDescriptors(Temporal.Now);

/** Puts back what `localClock` replaces, for the tests after those of clinics elsewhere. */
export const restoreClock = () => {
  moveLocalTime(null, null);
  globalThis.Date = EngineDate;
  Object.defineProperties(Date.prototype, methods);
  Intl.DateTimeFormat = EngineFormat;
  Object.defineProperties(Temporal.Now, now);
  process.env.TZ = home;
};
