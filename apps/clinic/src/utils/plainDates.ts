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
 * What a date tells: when something is planned, such as an appointment; is promised, such as a patient's instalment or a
 * task; was done, such as a payment; or was or is due, such as a bill. "noted" is for what may lie ahead but is mostly
 * written down afterwards, "near" for either, "birth" for somebody's birth.
 */
export type Tense = 'future' | 'promised' | 'past' | 'due' | 'noted' | 'near' | 'birth';

/** How many years ahead a year of two digits may lie, unless it is that of a birth: "27" is 2027, "90" is 1990. */
const FURTHEST_SHORT_YEAR = 20;
const wholeYear = (year: number, now: number, tense: Tense | undefined) => {
  const last = tense === 'birth' ? now : now + FURTHEST_SHORT_YEAR;
  return year < 100 ? year + (2000 + year > last ? 1900 : 2000) : year;
};

/** How many months before and after today a date may lie. One beyond that is meant for another year. */
const MONTHS_OFF: Partial<Record<Tense, { before?: number; after?: number }>> = {
  future: { before: 3 },
  promised: { before: 3 },
  past: { after: 3 },
  due: { before: 8, after: 8 },
  noted: { before: 9, after: 3 },
  near: { before: 6, after: 6 },
};

/** The day, unless there is none such, as 31/4. */
const dayOf = (year: number, month: number, day: number) => {
  try {
    return Temporal.PlainDate.from({ year, month, day }, { overflow: 'reject' });
  } catch {
    return null;
  }
};

/** Among these is a leap year on either side, also around 2100, which is none. */
const YEARS_TO_LEAP_DAYS = Array.from({ length: 17 }, (_, index) => index - 8);

type Context = { today: PlainDate; tense?: Tense; former: PlainDate };

const inMeantYear = (day: number, month: number, { today, tense, former }: Context) => {
  const { compare } = Temporal.PlainDate;
  // The year of a birth is never guessed.
  const isLeapDay = month === 2 && day === 29 && tense !== 'birth';
  const { before: most, after: usual } = (tense && MONTHS_OFF[tense]) ?? {};
  // The last leap day may lie years back, but a treatment is rather of that one than of the next.
  const before = isLeapDay && tense === 'noted' ? undefined : most;
  // Instalments are due many months ahead, but in January a distant month is rather that of a bill of last year.
  const after = tense === 'due' && today.month === 1 ? 4 : usual;
  const [first, last] = compare(former, today) < 0 ? [former, today] : [today, former];
  const shift = (date: PlainDate) => {
    if (before && compare(date, first.subtract({ months: before })) < 0) return date.add({ years: 1 });
    if (after && compare(date, last.add({ months: after })) > 0) return date.subtract({ years: 1 });
    return date;
  };
  const daysOff = (date: PlainDate) => Math.abs(former.until(date).days);
  const years = isLeapDay ? YEARS_TO_LEAP_DAYS.map((years) => former.year + years) : [former.year, today.year];
  const known = years.flatMap((year) => dayOf(year, month, day) ?? []);
  // A year beside a leap year has no such day.
  const meant = isLeapDay ? known.filter((date) => shift(date) === date) : known.map(shift);
  const dates = meant.length > 0 ? meant : known;
  return dates.sort((one, other) => daysOff(one) - daysOff(other))[0] ?? null;
};

/**
 * "٢٢/١٢/٢٠٢٦", "22-12-26", "2026-12-22"; without a year it is this one. With a `tense` it may be the one beside it: in
 * December, an appointment on "5/1" is in the next year, and in January a payment on "31/12" was in the last. Typed over
 * a `former` date it may also be in that one's year: 8/9 over 1/9/2026 stays in 2026.
 */
export const parseTypedDate = (
  text: string,
  {
    today = Temporal.Now.plainDateISO(),
    tense,
    former,
  }: { today?: PlainDate; tense?: Tense; former?: PlainDate | null } = {},
): PlainDate | null => {
  const [first, month, last, ...more] = numbersIn(text);
  if (first === undefined || month === undefined || more.length > 0) return null;
  if (last === undefined) {
    const { compare } = Temporal.PlainDate;
    if (tense === 'promised' && former && compare(former, today) < 0) {
      // An overdue promise is put off from today. A day that is most of a year ahead rather corrects the former one.
      const next = inMeantYear(first, month, { today, tense, former: today });
      if (next && compare(next, today.add({ months: 8 })) <= 0) return next;
    }
    return inMeantYear(first, month, { today, tense, former: former ?? today });
  }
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
