import { dropDirectionMarks, toWesternDigits } from '@quorvelane/domain/arabic';
import { Temporal } from 'temporal-polyfill';

export { Temporal };
export type PlainDate = Temporal.PlainDate;
export type PlainTime = Temporal.PlainTime;
export type PlainDateTime = Temporal.PlainDateTime;

// Asked for each time: another clinic may have been opened since, or the device has travelled.
const zone = () => Temporal.Now.timeZoneId();

/** The one form in which instants are stored, so that they sort as text. */
const toISO = (moment: Temporal.ZonedDateTime) => moment.toInstant().toString({ fractionalSecondDigits: 3 });

export const isoToPlainDateTime = (value: string | null | undefined): PlainDateTime | null => {
  const moment = value ? new Date(value) : undefined;
  if (!moment || Number.isNaN(moment.getTime())) return null;
  return Temporal.Instant.fromEpochMilliseconds(moment.getTime())
    .toZonedDateTimeISO(zone())
    .toPlainDateTime()
    .with({ millisecond: 0 });
};

/** A time that a clock change skips is moved forward by the change; one that comes twice is the first of the two. */
export const plainDateTimeToISO = (dateTime: PlainDateTime): string =>
  toISO(dateTime.with({ millisecond: 0, microsecond: 0, nanosecond: 0 }).toZonedDateTime(zone()));

/** The moment that formatters write as this time. */
export const momentOf = (dateTime: PlainDateTime) => new Date(plainDateTimeToISO(dateTime));

export const isoToPlainTime = (value: string | null | undefined): PlainTime | null =>
  isoToPlainDateTime(value)?.toPlainTime() ?? null;

export const plainTimeToISO = (time: PlainTime | null): string | null =>
  time && plainDateTimeToISO(Temporal.Now.plainDateISO().toPlainDateTime(time));

export const dateAtCurrentLocalTimeToPlainDate = (value: string | null | undefined): PlainDate | null =>
  isoToPlainDateTime(value)?.toPlainDate() ?? null;

/** The date with the current time of day, so that what is entered one after the other stays in that order. */
export const plainDateToDateAtCurrentLocalTime = (date: PlainDate | null): string | null =>
  date && plainDateTimeToISO(date.toPlainDateTime(Temporal.Now.plainTimeISO()));

/** The day on which a moment falls here. */
export const toPlainDate = (moment: Date): PlainDate =>
  Temporal.Instant.fromEpochMilliseconds(moment.getTime()).toZonedDateTimeISO(zone()).toPlainDate();

/** The moment at which a day begins here. */
export const plainDateToDate = (date: PlainDate): Date => momentOf(date.toPlainDateTime());

type Days = { start: PlainDate; end: PlainDate };

export const rangeOf = (start: Date | null | undefined, end: Date | null | undefined): Days | null =>
  start && end ? { start: toPlainDate(start), end: toPlainDate(end) } : null;

const CALENDAR_DATE = /^\d{4}-\d{2}-\d{2}$/;

/**
 * The day that a stored text means: a calendar date is the same everywhere, an instant is read by the local clock.
 */
export const plainDateFromStored = (value: string | null | undefined): PlainDate | null => {
  if (!value || !CALENDAR_DATE.test(value)) return dateAtCurrentLocalTimeToPlainDate(value);
  try {
    return Temporal.PlainDate.from(value);
  } catch {
    return null;
  }
};

/** Noon: a moment that formatters place on the right day in every zone. */
export const noonOf = (date: PlainDate) => new Date(date.year, date.month - 1, date.day, 12);

/** Only numbers: with a word among them, nobody could be sure what is meant. */
const numbersIn = (text: string) =>
  /\p{L}/u.test(text) ? [] : (toWesternDigits(text).match(/\d+/g)?.map(Number) ?? []);

/**
 * What a date tells: when something is planned, such as an appointment; is due, such as a bill, an instalment or a task;
 * was done, such as a payment; or is noted afterwards but may also lie ahead, such as when a treatment began. "near" is
 * for what may lie on either side of today, "birth" for somebody's birth.
 */
export type Tense = 'future' | 'due' | 'near' | 'noted' | 'past' | 'birth';

/** How many years ahead a year of two digits may lie, unless it is that of a birth: "27" is 2027, "90" is 1990. */
const FURTHEST_SHORT_YEAR = 20;
const wholeYear = (year: number, now: number, tense: Tense) => {
  const last = tense === 'birth' ? now : now + FURTHEST_SHORT_YEAR;
  return year < 100 ? year + (2000 + year > last ? 1900 : 2000) : year;
};

/** The day, unless there is none such, as 31/4. */
const dayOf = (year: number, month: number, day: number) => {
  try {
    return Temporal.PlainDate.from({ year, month, day }, { overflow: 'reject' });
  } catch {
    return null;
  }
};

const isBefore = (one: PlainDate, other: PlainDate) => Temporal.PlainDate.compare(one, other) < 0;

/** How long before today the twelve months begin in which a day without its year lies. */
const SPAN_BEGINS = {
  future: { months: 1 },
  due: { months: 4 },
  near: { months: 6 },
  noted: { months: 9 },
  // They end tomorrow, since nothing is done ahead.
  past: { days: 363 },
};

type Context = { today: PlainDate; tense: Tense; former?: PlainDate | null; start?: PlainDate | null };

/** Among these is a leap year on either side, also around 2100, which is none. */
const YEARS_TO_LEAP_DAYS = Array.from({ length: 17 }, (_, index) => index - 8);

/**
 * A day without its year lies in one span of twelve months, so there is only one such day. The span begins some time
 * before today, by what the date tells, and that of an end at its `start`. Where a `former` date is corrected by less than
 * a month, or lies outside that span, it is half a year on either side of that date.
 */
const inMeantYear = (day: number, month: number, { today, tense, former, start }: Context) => {
  // The year of a birth is never guessed.
  if (tense === 'birth') return former ? dayOf(former.year, month, day) : null;
  const dayFrom = (begin: PlainDate) => {
    const days = YEARS_TO_LEAP_DAYS.flatMap((years) => dayOf(begin.year + years, month, day) ?? []);
    // Few spans have a 29/2. It is then the next one, or the last where something is written down afterwards.
    if (tense !== 'past' && tense !== 'noted') return days.find((date) => !isBefore(date, begin)) ?? null;
    return days.findLast((date) => isBefore(date, begin.add({ years: 1 }))) ?? null;
  };
  // What began over a year ago, such as braces, ends about now.
  const begin = start && isBefore(today, start.add({ years: 1 })) ? start : today.subtract(SPAN_BEGINS[tense]);
  const end = begin.add({ years: 1 });
  // What is overdue is put off, whenever it was due.
  if (!former || (tense === 'due' && isBefore(former, today))) return dayFrom(begin);

  const halfYearBefore = former.subtract({ months: 6 });
  const beside = dayFrom(halfYearBefore);
  const isCorrected = beside && Math.abs(former.until(beside).days) <= 31;
  // A visit that was missed gets a coming day.
  const isOutside = isBefore(former, begin) ? tense !== 'future' : !isBefore(former, end);
  const isDoneAhead = tense === 'past' && beside && !isBefore(beside, end);
  if ((isCorrected || isOutside) && !isDoneAhead) return beside;
  // What is planned for a distant day isn't moved to one that is over.
  const isDistant = (tense === 'future' || tense === 'due') && isBefore(begin, halfYearBefore);
  return dayFrom(isDistant ? today : begin);
};

/**
 * "٢٢/١٢/٢٠٢٦", "22-12-26", "2026-12-22", or without the year: in December, an appointment on "5/1" is in the next one,
 * and in January a payment on "31/12" was in the last. `former` is the date over which it is typed, and `start` the
 * beginning, where this date is the end of something.
 */
export const parseTypedDate = (
  text: string,
  { today = Temporal.Now.plainDateISO(), tense = 'near', former, start }: Partial<Context> = {},
): PlainDate | null => {
  const [first, month, last, ...more] = numbersIn(text);
  if (first === undefined || month === undefined || more.length > 0) return null;
  if (last === undefined) return inMeantYear(first, month, { today, tense, former, start });
  const [typedYear, day] = first > 31 ? [first, last] : [last, first];
  const year = wholeYear(typedYear, today.year, tense);
  // A digit is missing, or there is one too many.
  return year < 1000 || year > 9999 ? null : dayOf(year, month, day);
};

const isWorkingHour = (hour: number) => hour >= 8 && hour <= 20;

/**
 * Whether an hour of a clock with twelve is after noon: as the former time was, unless people work in the other half.
 */
const isMeantAfterNoon = (hour: number, former: number) => {
  const [early, late] = [isWorkingHour(hour), isWorkingHour(hour + 12)];
  return early === late || !isWorkingHour(former) ? former >= 12 : late;
};

const WORD = /[\p{L}\p{M}]+/gu;
const MORNING = /^(ص|صباح.*|am)$/i;
const AFTERNOON = /^(م|مساء.*|ظهر.*|pm)$/i;
/** "15:30", "1530", "930" or "9", without its half of the day. */
const CLOCK = /^(\d{1,2}?)(?:(?:\W+|(?=\d\d$))(\d{1,2}))?$/;

/**
 * "٣:٣٠ م", "15:30", "1530", "9". Where the clock has twelve hours, `formerHour` tells which "3:30" is meant. Nothing is
 * passed over: "10:00 ص 11", where somebody typed into a filled field, is no time.
 */
export const parseTypedTime = (text: string, formerHour?: number): PlainTime | null => {
  const typed = dropDirectionMarks(toWesternDigits(text));
  const [half = '', ...more] = typed.match(WORD) ?? [];
  const isMorning = MORNING.test(half);
  const isNamedAfternoon = AFTERNOON.test(half);
  const [, hourText, minuteText = '0'] = CLOCK.exec(typed.replace(half, '').trim()) ?? [];
  if (!hourText || more.length > 0 || (half && !isMorning && !isNamedAfternoon)) return null;
  const [hour, minute] = [Number(hourText), Number(minuteText)];
  const isOpen = formerHour !== undefined && !isMorning && hour > 0 && hour < 12;
  const isAfternoon = isNamedAfternoon || (isOpen && isMeantAfterNoon(hour, formerHour));
  const ofDay = isAfternoon && hour < 12 ? hour + 12 : isMorning && hour === 12 ? 0 : hour;
  return ofDay < 24 && minute < 60 ? Temporal.PlainTime.from({ hour: ofDay, minute }) : null;
};

/**
 * Reads the time at which something ends: what began at four ends at "9" in the evening, and at "12" at midnight. If
 * both halves of the day are possible, it stays in that of the former end.
 */
export const parseTypedEnd = (text: string, formerHour: number, start: PlainTime): PlainTime | null => {
  const wasLate = formerHour >= 12 || formerHour < start.hour;
  // 23 and 0 are no working hours, so `parseTypedTime` takes from them only the half of the day.
  const end = parseTypedTime(text, wasLate ? 23 : 0);
  const isSettled = !end?.hour || /[صم]|am|pm/i.test(text) || Temporal.PlainTime.compare(end, start) > 0;
  return isSettled ? end : parseTypedTime(`${text} ${end.hour < 12 ? 'م' : 'ص'}`);
};
