import { DAY_MS, HOUR_MS, MINUTE_MS, WEEK_MS } from '@quorvelane/domain/durations';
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
    return isOld(moment) ? 0 - offsetAt(moment) / MINUTE_MS : engineOffset.call(this);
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

/** Moments in the year to come, one of which is in summer time and one is not: both last 19 weeks or more. */
const seasonsFrom = (moment: number) => [0, 17, 34].map((weeks) => moment + weeks * WEEK_MS);
const YEAR_MS = 52 * WEEK_MS;
/** The search ends here. For anything older, `Date` goes by the formatters. */
const OLDEST = EngineDate.UTC(2015);

const agrees = (moment: number) => readOffset(moment) === -engineOffset.call(new EngineDate(moment)) * MINUTE_MS;

/**
 * Since when the engine agrees with the formatters, in summer and winter. Infinite if it doesn't in the year to come, as
 * after a journey of which it hasn't heard.
 */
const findSteady = () => {
  let since = Number.POSITIVE_INFINITY;
  for (let moment = EngineDate.now(); moment > OLDEST; moment -= YEAR_MS) {
    if (!seasonsFrom(moment).every(agrees)) break;
    since = moment;
  }
  return since;
};

/**
 * Makes `Date` reckon as the formatters do in a zone: that of the device, or another. Phones need it even for their
 * own, since their engine reckons all years with the offset from UTC that the country has today: before October 2022,
 * Syrian appointments would stand an hour below their time, and days would have the name of the day before. Called
 * again whenever the zone changes.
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

const EngineFormat = Intl.DateTimeFormat;
const { Now } = Temporal;
const READERS = ['plainDateISO', 'plainTimeISO', 'plainDateTimeISO', 'zonedDateTimeISO'] as const;
const deviceZoneId = Now.timeZoneId;

/** The zone of formatters and of `Temporal.Now` unless they are told another; null for the device's own. */
let shownZone: string | null = null;
const zoneHere = () => shownZone ?? deviceZoneId();

function ZonedFormat(locales?: Intl.LocalesArgument, options?: Intl.DateTimeFormatOptions) {
  const timeZone = options?.timeZone ?? shownZone ?? undefined;
  return Reflect.construct(EngineFormat, [locales, { ...options, timeZone }], new.target ?? EngineFormat);
}

const zoneFormatters = () => {
  Object.setPrototypeOf(ZonedFormat, EngineFormat);
  ZonedFormat.prototype = EngineFormat.prototype;
  Intl.DateTimeFormat = ZonedFormat as unknown as typeof Intl.DateTimeFormat;
  const define = (name: string, value: unknown) =>
    Object.defineProperty(Now, name, { value, configurable: true, writable: true });
  define('timeZoneId', zoneHere);
  for (const name of READERS) {
    const read = Now[name] as (zone: Temporal.TimeZoneLike) => unknown;
    define(name, (zone: Temporal.TimeZoneLike = zoneHere()) => read(zone));
  }
};

/** Makes all local time that of a zone other than the device's. With null, it is the device's again. */
export const moveLocalTime = (timeZone: string | null, deviceZone: string | null) => {
  shownZone = timeZone;
  if (timeZone && Intl.DateTimeFormat === EngineFormat) zoneFormatters();
  correctLocalTime(timeZone ?? deviceZone);
};

const offsetIn = (timeZone: string, moment: number) =>
  Temporal.Instant.fromEpochMilliseconds(moment).toZonedDateTimeISO(timeZone).offsetNanoseconds / 1e6;

/**
 * What countries have changed last: the offset in hours at a moment after it. A device that hasn't heard of it is wrong
 * about the zone, and its owner may have chosen another one by hand, in which the clock is right.
 */
const LAST_CHANGES: Readonly<Record<string, [moment: string, hours: number]>> = {
  'Asia/Damascus': ['2024-01-15', 3],
  'Asia/Amman': ['2024-01-15', 3],
  'Africa/Cairo': ['2024-07-15', 3],
};

/** Whether clocks in that zone show another time than the device's, now or in the year to come. */
export const hasOtherTime = (timeZone: string, deviceZone: string | null, now = EngineDate.now()) => {
  try {
    const [changedAt, hours] = LAST_CHANGES[timeZone] ?? [];
    if (changedAt && offsetIn(timeZone, EngineDate.parse(changedAt)) !== Number(hours) * HOUR_MS) return false;
    const device = deviceZone ?? deviceZoneId();
    return seasonsFrom(now).some((moment) => offsetIn(timeZone, moment) !== offsetIn(device, moment));
  } catch {
    // One of the zones is unknown here.
    return false;
  }
};
