/*
 * Fixes how dates and times pass between typed text, stored ISO strings and Temporal values. The
 * first tests convert to and from stored strings in a given zone. The later ones read typed text,
 * where a missing year, a short year or a missing half of the day is filled in from today, a
 * former value, a start or the tense. The zone is a replaced one, set before each test and
 * restored after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  dateAtCurrentLocalTimeToPlainDate,
  isoToPlainDateTime,
  isoToPlainTime,
  parseTypedDate,
  parseTypedEnd,
  parseTypedTime,
  plainDateFromStored,
  plainDateTimeToISO,
  plainDateToDateAtCurrentLocalTime,
  plainTimeToISO,
  Temporal,
} from './plainDates';

/**
 * Replaces only what Temporal reports as the zone, not that of the process. A call within a test
 * overrides the zone set before it.
 */
const inZone = (zone: string) => vi.spyOn(Temporal.Now, 'timeZoneId').mockReturnValue(zone);
beforeEach(() => {
  inZone('Asia/Damascus');
});
afterEach(() => {
  vi.restoreAllMocks();
  // One test fakes the clock; resetting it here frees the following tests even if that one fails.
  vi.useRealTimers();
});

// The Cairo rows lie shortly before a clock change: in April the offset is still two hours, in
// October still three.
it.each([
  ['Asia/Damascus', '2025-03-04T10:30', '2025-03-04T07:30:00.000Z'],
  ['Africa/Cairo', '2027-04-29T22:30', '2027-04-29T20:30:00.000Z'],
  ['Africa/Cairo', '2027-10-28T21:30', '2027-10-28T18:30:00.000Z'],
  ['Asia/Beirut', '2028-02-29T23:59', '2028-02-29T21:59:00.000Z'],
])('stores and shows the same time in %s: %s', (zone, local, stored) => {
  inZone(zone);
  expect(plainDateTimeToISO(Temporal.PlainDateTime.from(local))).toBe(stored);
  expect(isoToPlainDateTime(stored)?.toString({ smallestUnit: 'minute' })).toBe(local);
});

it('moves a time forward that a clock change skips', () => {
  inZone('Africa/Cairo');
  // On this day Cairo's clocks go from 00:00 to 01:00, so 00:30 doesn't exist. Read with the
  // former offset of two hours it is 22:30 UTC, which the clock there shows as 01:30.
  expect(plainDateTimeToISO(Temporal.PlainDateTime.from('2027-04-30T00:30'))).toBe('2027-04-29T22:30:00.000Z');
});

it('shows a stored time in the zone to which the device has travelled', () => {
  inZone('Asia/Dubai');
  // Dubai is four hours ahead of UTC, so 22:30 is 02:30 on the next day.
  expect(isoToPlainTime('2027-04-29T22:30:00Z')?.toString()).toBe('02:30:00');
});

it('stores a date with the current time of day, and reads the same date again', () => {
  vi.useFakeTimers({ now: new Date('2025-03-05T11:05:09.750Z') });
  const stored = plainDateToDateAtCurrentLocalTime(Temporal.PlainDate.from('2025-12-31'));
  // Minutes and seconds come from the faked clock, and its 750 milliseconds are dropped. The
  // pattern accepts any hour.
  expect(stored).toMatch(/^2025-12-31T\d\d:05:09\.000Z$/);
  expect(dateAtCurrentLocalTimeToPlainDate(stored)?.toString()).toBe('2025-12-31');
  // At 22:30 UTC it is already 01:30 in Damascus, so the date is the next one and not that in the
  // text.
  expect(dateAtCurrentLocalTimeToPlainDate('2025-03-04T22:30:00.000Z')?.toString()).toBe('2025-03-05');
});

it('reads a stored time as it was entered', () => {
  // Only the way there and back is checked, not the stored string.
  expect(isoToPlainTime(plainTimeToISO(Temporal.PlainTime.from('09:15')))?.toString()).toBe('09:15:00');
});

it('makes null of what is missing or unreadable', () => {
  expect([dateAtCurrentLocalTimeToPlainDate(''), isoToPlainDateTime('soon'), plainTimeToISO(null)]).toEqual([
    null,
    null,
    null,
  ]);
});

// A bare date is taken as it stands, while an instant gives its day in Damascus. 30 February is
// rejected, not moved into March.
it.each([
  ['2025-03-01', '2025-03-01'],
  ['2025-03-01T22:30:00.000Z', '2025-03-02'],
  ['2025-02-30', undefined],
  ['soon', undefined],
  [null, undefined],
])('reads the stored day %s as %s', (value, expected) => {
  expect(plainDateFromStored(value)?.toString()).toBe(expected);
});

const today = Temporal.PlainDate.from('2026-12-22');
// The day comes first unless the text begins with a year of four digits. Of the short years, 27 is
// read as 2027 and 90 as 1990. A year of three or five digits, a day that its month lacks and text
// after the date give nothing instead of a date nearby.
it.each([
  ['٢٢/١٢/٢٠٢٦', '2026-12-22'],
  ['۲۹-۲-۲۸', '2028-02-29'],
  ['2026-3-1', '2026-03-01'],
  ['5/3/90', '1990-03-05'],
  ['5/3/27', '2027-03-05'],
  ['31/4/2026', undefined],
  ['14/5/20010', undefined],
  ['5/3/202', undefined],
  ['غدًا', undefined],
  ['24/12/2026س', undefined],
  ['24/12/20265/1', undefined],
])('reads the date %s as %s', (text, date) => {
  expect(parseTypedDate(text, { today })?.toString()).toBe(date);
});

// Each text is read on three days of 2027. A past date may be tomorrow, so 3/1 typed on 2 January
// is in 2027, but 28/12 typed on 22 December is six days ahead and becomes 2026. A future date may
// lie a little back: 1/12 stays in 2027 on 22 December. In these rows "near" takes the closest
// day. A birth date without a year isn't guessed, and 29/2 goes to a leap year, 2024 or 2028.
it.each([
  ['past', '15/3', '2026-03-15', '2027-03-15', '2027-03-15'],
  ['past', '20/6', '2026-06-20', '2026-06-20', '2027-06-20'],
  ['past', '28/12', '2026-12-28', '2026-12-28', '2026-12-28'],
  ['past', '3/1', '2027-01-03', '2027-01-03', '2027-01-03'],
  ['past', '29/2', '2024-02-29', '2024-02-29', '2024-02-29'],
  ['future', '28/12', '2026-12-28', '2027-12-28', '2027-12-28'],
  ['future', '15/3', '2027-03-15', '2028-03-15', '2028-03-15'],
  ['future', '1/12', '2027-12-01', '2027-12-01', '2027-12-01'],
  ['future', '29/2', '2028-02-29', '2028-02-29', '2028-02-29'],
  ['due', '15/8', '2027-08-15', '2027-08-15', '2028-08-15'],
  ['due', '20/12', '2026-12-20', '2027-12-20', '2027-12-20'],
  ['due', '1/4', '2027-04-01', '2027-04-01', '2028-04-01'],
  ['due', '29/2', '2028-02-29', '2028-02-29', '2028-02-29'],
  ['noted', '15/5', '2026-05-15', '2027-05-15', '2027-05-15'],
  ['noted', '5/1', '2027-01-05', '2027-01-05', '2028-01-05'],
  ['noted', '29/2', '2024-02-29', '2024-02-29', '2028-02-29'],
  ['near', '28/12', '2026-12-28', '2026-12-28', '2027-12-28'],
  ['near', '5/1', '2027-01-05', '2027-01-05', '2028-01-05'],
  ['near', '2/5', '2027-05-02', '2027-05-02', '2028-05-02'],
  ['near', '29/2', '2028-02-29', '2028-02-29', '2028-02-29'],
  ['birth', '5/3', undefined, undefined, undefined],
] as const)('reads a new date that is %s, %s, as %s on 2 January, %s on 15 June and %s on 22 December', (...row) => {
  const [tense, text, ...dates] = row;
  const read = ['2027-01-02', '2027-06-15', '2027-12-22'].map((day) => {
    // Hides the shared `today`, as each column has its own day.
    const today = Temporal.PlainDate.from(day);
    return parseTypedDate(text, { today, tense })?.toString();
  });
  expect(read).toEqual(dates);
});

// The former date can outweigh today: 29/2 typed over 28 February 2016 is in 2016, where the table
// above has 2024. For a due date the distance from today counts as well: 8/9 over 1 September
// stays in 2026 when it is 105 days back, but 15/8 over 10 August moves to 2027 when it is 140
// days back. A birth date isn't moved to a leap year, so 29/2 over a date in 1990 gives nothing.
it.each([
  // Corrected by less than a month, it stays beside the former date
  ['past', '2027-01-02', '2016-02-28', '29/2', '2016-02-29'],
  ['past', '2027-01-02', '2026-01-20', '2/1', '2026-01-02'],
  ['future', '2026-12-22', '2026-09-01', '8/9', '2026-09-08'],
  ['due', '2026-12-22', '2026-09-01', '8/9', '2026-09-08'],
  ['due', '2027-01-10', '2026-12-01', '5/12', '2026-12-05'],
  ['past', '2027-01-02', '2026-01-20', '28/12', '2025-12-28'],
  ['future', '2026-12-22', '2026-09-01', '31/8', '2026-08-31'],
  ['noted', '2027-01-02', '2025-05-15', '20/5', '2025-05-20'],
  ['noted', '2027-01-02', '2027-03-27', '6/4', '2027-04-06'],
  ['near', '2027-04-22', '2026-09-01', '8/9', '2026-09-08'],
  ['near', '2028-12-22', '2024-02-28', '29/2', '2024-02-29'],
  ['birth', '2026-12-22', '1990-03-05', '6/3', '1990-03-06'],
  ['birth', '2027-01-05', '1992-02-28', '29/2', '1992-02-29'],
  ['birth', '2027-01-05', '1990-02-28', '29/2', undefined],
  // Nothing is done ahead
  ['past', '2027-01-02', '2027-01-02', '15/1', '2026-01-15'],
  ['past', '2027-01-02', '2027-01-01', '15/1', '2026-01-15'],
  ['past', '2027-01-02', '2027-01-02', '28/12', '2026-12-28'],
  ['noted', '2026-12-30', '2026-12-30', '15/5', '2026-05-15'],
  // Moved over the turn of the year, it is beside it
  ['past', '2027-01-10', '2026-12-20', '5/1', '2027-01-05'],
  ['past', '2027-01-05', '2026-09-01', '15/12', '2026-12-15'],
  ['past', '2027-06-15', '2025-12-20', '5/1', '2026-01-05'],
  ['noted', '2027-01-05', '2026-05-15', '20/12', '2026-12-20'],
  ['noted', '2027-06-15', '2026-01-05', '28/12', '2025-12-28'],
  ['future', '2026-12-28', '2026-12-30', '5/1', '2027-01-05'],
  ['future', '2026-12-30', '2027-01-05', '31/12', '2026-12-31'],
  ['future', '2027-01-02', '2027-01-03', '28/12', '2026-12-28'],
  // Missed, it is put off to a coming day
  ['due', '2027-01-02', '2026-08-10', '15/8', '2027-08-15'],
  ['due', '2027-01-10', '2026-05-01', '1/3', '2027-03-01'],
  ['due', '2026-12-22', '2026-09-10', '15/6', '2027-06-15'],
  ['due', '2026-12-22', '2026-03-01', '8/1', '2027-01-08'],
  ['due', '2027-01-02', '2026-01-10', '20/1', '2027-01-20'],
  ['due', '2027-01-02', '2026-12-20', '15/8', '2027-08-15'],
  ['future', '2026-12-22', '2026-11-10', '22/6', '2027-06-22'],
  // Far ahead, it stays ahead
  ['due', '2026-12-22', '2027-02-01', '1/1', '2027-01-01'],
  ['due', '2027-01-02', '2027-06-25', '5/9', '2027-09-05'],
  ['due', '2027-01-02', '2028-05-01', '1/6', '2028-06-01'],
  ['future', '2027-01-02', '2027-09-05', '20/12', '2027-12-20'],
  ['future', '2027-01-02', '2027-09-05', '5/1', '2027-01-05'],
  ['near', '2027-01-02', '2027-08-10', '5/9', '2027-09-05'],
] as const)('reads a date that is %s, typed on %s over %s as %s, as %s', (tense, day, former, text, date) => {
  const days = { today: Temporal.PlainDate.from(day), former: Temporal.PlainDate.from(former) };
  expect(parseTypedDate(text, { ...days, tense })?.toString()).toBe(date);
});

// The first four rows take the first such day after the start. After 10 November 2026, 1/5 must be
// in 2027, although the table for "noted" puts 15/5, typed on the same day, in 2026.
it.each([
  ['2027-01-02', '2026-11-10', '1/5', '2027-05-01'],
  ['2027-01-02', '2026-03-15', '1/4', '2026-04-01'],
  ['2027-06-15', '2027-06-01', '10/1', '2028-01-10'],
  ['2026-12-22', '2027-01-05', '1/12', '2027-12-01'],
  // After more than a year, it ends about now
  ['2027-01-02', '2025-03-01', '28/12', '2026-12-28'],
])('reads the end, typed on %s, of what began on %s: %s is %s', (day, start, text, date) => {
  const days = { today: Temporal.PlainDate.from(day), start: Temporal.PlainDate.from(start) };
  expect(parseTypedDate(text, { ...days, tense: 'noted' })?.toString()).toBe(date);
});

// A short year gives the latest date that isn't ahead of `today`: 5/3/26 has passed, but 5/3/27
// would be to come and becomes 1927. A year of four digits is taken as typed, even if it is ahead.
it.each([
  ['5/3/26', '2026-03-05'],
  ['5/3/27', '1927-03-05'],
  ['٥/٣/٤٠', '1940-03-05'],
  ['5/3/2027', '2027-03-05'],
])('reads the birth date %s as %s', (text, date) => {
  expect(parseTypedDate(text, { today, tense: 'birth' })?.toString()).toBe(date);
});

// Without a former hour, 3 is simply 03:00. With one, an hour that fits both halves of the day can
// move: 1030 stays 10:30 after a time at 9 or 13, but is 22:30 after one at 21. A typed "ص" or
// "م", a leading 0 or an hour above 12 settles it. Digits or letters typed into an existing time
// give nothing, so no part of such a mixture is taken for the time.
it.each([
  ['٣:٣٠ م', '15:30', '15:30', '15:30', '15:30'],
  ['12:05 ص', '00:05', '00:05', '00:05', '00:05'],
  ['1530', '15:30', '15:30', '15:30', '15:30'],
  ['1030', '10:30', '10:30', '10:30', '22:30'],
  ['3', '03:00', '15:00', '15:00', '15:00'],
  ['8:15', '08:15', '08:15', '20:15', '20:15'],
  ['9 ص', '09:00', '09:00', '09:00', '09:00'],
  ['12:15', '12:15', '12:15', '12:15', '12:15'],
  ['0:15', '00:15', '00:15', '00:15', '00:15'],
  ['0015', '00:15', '00:15', '00:15', '00:15'],
  ['\u200f٩ صباحًا', '09:00', '09:00', '09:00', '09:00'],
  ['25:00', undefined, undefined, undefined, undefined],
  // Typed into "١٠:٠٠ ص", which was there before
  ['١٠:٠٠ ص11', undefined, undefined, undefined, undefined],
  ['١٠:٠٠11 ص', undefined, undefined, undefined, undefined],
  ['11١٠:٠٠ ص', undefined, undefined, undefined, undefined],
  ['١٠:٠٠ صم', undefined, undefined, undefined, undefined],
  ['١٠:٠٠ ص م', undefined, undefined, undefined, undefined],
  ['', undefined, undefined, undefined, undefined],
])(
  'reads the time %s as %s, and on a clock with twelve hours after a time at 9, 13 and 21 as %s, %s and %s',
  (text, ...times) => {
    const read = (formerHour?: number) => parseTypedTime(text, formerHour)?.toString({ smallestUnit: 'minute' });
    expect([read(), read(9), read(13), read(21)]).toEqual(times);
  },
);

// The begin decides where it can: 12 is midnight after a begin at 16, since noon lies before it,
// but noon after a begin at 9. Where both halves of the day lie after the begin, the former end
// matters: 10 is 22:00 over an end at 17, but 10:00 over one at 11. A typed "ص" stands even if the
// end then lies before the begin.
it.each([
  ['9', 16, 20, '21:00'],
  ['12', 16, 20, '00:00'],
  ['12', 9, 17, '12:00'],
  ['10', 9, 17, '22:00'],
  ['10', 8, 11, '10:00'],
  ['11', 10, 0, '23:00'],
  ['9 ص', 16, 20, '09:00'],
  ['0', 9, 17, '00:00'],
  ['15:30', 16, 20, '15:30'],
  ['25', 9, 17, undefined],
])('reads %s as the end of what began at %i and ended at %i as %s', (text, hour, formerHour, end) => {
  // The rows name the begin first, while the function takes the hour of the former end before it.
  const read = parseTypedEnd(text, formerHour, Temporal.PlainTime.from({ hour }));
  expect(read?.toString({ smallestUnit: 'minute' })).toBe(end);
});
