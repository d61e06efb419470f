import { DAY_MS, MINUTE_MS, WEEK_MS } from '@quorvelane/domain/durations';
import { Temporal } from 'temporal-polyfill';

type Method = (this: Date, ...values: number[]) => number;

const PARTS = ['FullYear', 'Month', 'Date', 'Hours', 'Minutes', 'Seconds', 'Milliseconds'];
/** As "2021-01-05T09:30": without a zone, it is read by the device's clock. */
const LOCAL_TEXT = /T\d\d:\d\d(:\d\d(\.\d+)?)?$/;

const EngineDate = Date;
const methods = EngineDate.prototype as unknown as Record<string, Method>;
const engineOffset = EngineDate.prototype.getTimezoneOffset;

let zone = 'UTC';
let steadySince = Number.NEGATIVE_INFINITY;
const isOld = (moment: number) => moment < steadySince;

const readOffset = (moment: number) =>
  Temporal.Instant.fromEpochMilliseconds(moment).toZonedDateTimeISO(zone).offsetNanoseconds / 1e6;

/**
 * A cache, with null for a week in which the clocks were changed. Lists ask for thousands of dates, and Temporal is
 * slow.
 */
const offsetsOfWeeks = new Map<number, number | null>();

const offsetAt = (moment: number) => {
  const week = Math.floor(moment / WEEK_MS);
  let offset = offsetsOfWeeks.get(week);
  if (offset === undefined) {
    offset = readOffset(week * WEEK_MS);
    if (offset !== readOffset((week + 1) * WEEK_MS)) offset = null;
    offsetsOfWeeks.set(week, offset);
  }
  return offset ?? readOffset(moment);
};

/** A date whose parts in UTC are what local clocks showed. Without a valid date, setters begin with 1970. */
const toWall = (moment: number) => new EngineDate(Number.isNaN(moment) ? 0 : moment + offsetAt(moment));

const fromWall = (wall: number) => {
  if (Number.isNaN(wall)) return wall;
  const offset = offsetAt(wall - DAY_MS);
  if (offset === offsetAt(wall + DAY_MS)) return wall - offset;
  return Temporal.Instant.fromEpochMilliseconds(wall).toZonedDateTimeISO('UTC').toPlainDateTime().toZonedDateTime(zone)
    .epochMilliseconds;
};

const correctMethods = () => {
  methods.getTimezoneOffset = function () {
    const moment = this.getTime();
    return isOld(moment) ? -offsetAt(moment) / MINUTE_MS : engineOffset.call(this);
  };
  for (const part of [...PARTS, 'Day']) {
    const get = methods[`get${part}`] as Method;
    const getUtc = methods[`getUTC${part}`] as Method;
    methods[`get${part}`] = function () {
      const moment = this.getTime();
      return isOld(moment) ? getUtc.call(toWall(moment)) : get.call(this);
    };
  }
  for (const part of PARTS) {
    const set = methods[`set${part}`] as Method;
    const setUtc = methods[`setUTC${part}`] as Method;
    methods[`set${part}`] = function (...values) {
      const former = this.getTime();
      const moment = set.apply(this, values);
      return isOld(former) || isOld(moment) ? this.setTime(fromWall(setUtc.apply(toWall(former), values))) : moment;
    };
  }
};

function CorrectDate(...values: [] | [string] | [number, number]) {
  if (!new.target) return EngineDate();
  const date: Date = Reflect.construct(EngineDate, values, new.target);
  if (!isOld(date.getTime())) return date;
  const [first] = values;
  if (values.length > 1) date.setTime(fromWall(EngineDate.UTC(...(values as [number, number]))));
  else if (typeof first === 'string' && LOCAL_TEXT.test(first)) date.setTime(fromWall(EngineDate.parse(`${first}Z`)));
  return date;
}

const HALF_YEAR_MS = 26 * WEEK_MS;
/** The search ends here. For anything older, `Date` goes by the formatters. */
const OLDEST = EngineDate.UTC(2015);

const agrees = (moment: number) => readOffset(moment) === -engineOffset.call(new EngineDate(moment)) * MINUTE_MS;

/**
 * Since when the engine agrees with the formatters, in summer and winter. Infinite if it doesn't in the half year to
 * come, as after a journey of which it hasn't heard.
 */
const findSteady = () => {
  let since = Number.POSITIVE_INFINITY;
  for (let moment = EngineDate.now(); moment > OLDEST; moment -= 2 * HALF_YEAR_MS) {
    if (!agrees(moment) || !agrees(moment + HALF_YEAR_MS)) break;
    since = moment;
  }
  return since;
};

/**
 * The phones' engine reckons all years with the offset from UTC that the country has today, while formatters know that
 * of each year: before October 2022, Syrian appointments would stand an hour below their time, and days would have the
 * name of the day before. So `Date` goes by the formatters there. Called again when the device's zone has changed.
 */
export const correctLocalTime = (timeZone: string | null) => {
  zone = timeZone ?? Temporal.Now.timeZoneId();
  offsetsOfWeeks.clear();
  try {
    steadySince = findSteady();
  } catch {
    // No formatter knows a zone that was set as "GMT+03:00".
    steadySince = Number.NEGATIVE_INFINITY;
  }
  if (Date !== EngineDate) return;
  correctMethods();
  // What libraries add to `Date` is found there as before.
  Object.setPrototypeOf(CorrectDate, EngineDate);
  CorrectDate.prototype = EngineDate.prototype;
  CorrectDate.prototype.constructor = CorrectDate;
  globalThis.Date = CorrectDate as unknown as DateConstructor;
};
