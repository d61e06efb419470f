/*
 * Converts between `Temporal` values and plain records, in pairs of functions for dates, times and
 * both together. The records go no finer than minutes, so seconds are lost on the way out and
 * return as 0.
 */
import { type PlainDate, type PlainDateTime, type PlainTime, Temporal } from '#/utils/plainDates';

/** Dates and times as plain records, which can be stored as they are; months count from 1. */
export type CalendarDate = { year: number; month: number; day: number };
export type ClockTime = { hour: number; minute: number };
export type CalendarDateTime = CalendarDate & ClockTime;

export const plainDateToCalendarDate = ({ year, month, day }: PlainDate | PlainDateTime): CalendarDate => ({
  year,
  month,
  day,
});
/**
 * A day past the end of its month is moved back to the last one: February 31, 2026 becomes
 * February 28.
 */
export const calendarDateToPlainDate = (date: CalendarDate): PlainDate => Temporal.PlainDate.from(date);

export const plainTimeToTime = ({ hour, minute }: PlainTime | PlainDateTime): ClockTime => ({ hour, minute });
export const timeToPlainTime = (time: ClockTime): PlainTime => Temporal.PlainTime.from(time);

/**
 * Built from the two converters above, which therefore also accept a `PlainDateTime`.
 */
export const plainDateTimeToCalendarDateTime = (dateTime: PlainDateTime): CalendarDateTime => ({
  ...plainDateToCalendarDate(dateTime),
  ...plainTimeToTime(dateTime),
});
export const calendarDateTimeToPlainDateTime = (dateTime: CalendarDateTime): PlainDateTime =>
  Temporal.PlainDateTime.from(dateTime);

/**
 * Looks at which fields exist, not at their values: a `ClockTime` passes, a `CalendarDateTime`
 * does not because it has a day.
 */
export const isTimeOnlyValue = (value: object) => 'hour' in value && 'minute' in value && !('day' in value);
