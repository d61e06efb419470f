import { HOUR_MS } from '@quorvelane/domain/durations';
import { type RawBuilder, sql } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { isClinicElsewhere$ } from '../locale/isClinicElsewhere';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('PowerSync');

/** A part of an SQL fragment: another fragment, a column's reference, or a value. */
type Embedded = unknown;

/** How far local time is ahead of UTC between two moments: SQLite knows only the device's zone, not that of a clinic. */
const localOffset = (instant: Embedded, start: Date, end: Date) => {
  const periods: { until: string; modifier: string }[] = [];
  for (let at = start.getTime(); at <= end.getTime(); at += HOUR_MS) {
    const moment = new Date(at);
    const modifier = `${-moment.getTimezoneOffset()} minutes`;
    const last = periods.at(-1);
    if (last?.modifier !== modifier) periods.push({ until: '', modifier });
    if (last && last !== periods.at(-1)) last.until = moment.toISOString();
  }
  const last = periods.pop()?.modifier ?? '0 minutes';
  if (periods.length === 0) return sql.lit(last);
  const cases = periods.map(
    ({ until, modifier }) => sql`when ${instant} < ${sql.lit(until)} then ${sql.lit(modifier)}`,
  );
  return sql`case ${sql.join(cases, sql` `)} else ${sql.lit(last)} end`;
};

/** The SQL that differs between dialects. */
export const makeDialectSqlHelpers = (_dialect: 'sqlite3') => ({
  /** The calendar date of an instant that lies between two others. */
  localDate: (instant: Embedded, start: Date, end: Date): RawBuilder<string> =>
    sql`date(${instant}, ${isClinicElsewhere$.peek() ? localOffset(instant, start, end) : sql`'localtime'`})`,
  utcDate: (instant: Embedded): RawBuilder<string> => sql`date(${instant})`,
  currentUtcDate: (): RawBuilder<string> => sql`date('now')`,
  jsonArrayIncludes: (array: Embedded, value: Embedded): RawBuilder<boolean> =>
    sql`EXISTS (SELECT 1 FROM json_each(${array}) AS je WHERE je.value = ${value})`,
});

export const serializeJsonArray = <T>(value: T) =>
  value === null || value === undefined || typeof value === 'string' ? value : JSON.stringify(value);

export const parseJsonObject = <T = unknown>(text: string): T => JSON.parse(text);

/** Parses a stored list. Text that is no JSON array is logged, and read as "{a,b}" or returned as it is. */
export const parseJsonArray = <T = string>(value: string | readonly T[] | null | undefined): T[] => {
  if (value === null || value === undefined || value === '') return [];
  if (typeof value !== 'string') return value as T[];
  try {
    const parsed: unknown = JSON.parse(value);
    if (Array.isArray(parsed)) return parsed;
    throw new Error(`Expected array for input ${value}, got ${JSON.stringify(parsed)}`);
  } catch (error) {
    logger.error('Failed to parse JSON array', error);
    const isBraced = value.startsWith('{') && value.endsWith('}');
    return (
      isBraced
        ? value
            .slice(1, -1)
            .split(',')
            .map((piece) => piece.trim())
        : value
    ) as T[];
  }
};

export const toDbBool = (value: unknown) => (value ? 1 : 0);
export const fromDbBool = (value: unknown) => value === 1 || value === true;

/** Conversions and SQL fragments for SQLite's stored values, which every query builder gets beside the database. */
export const dbHelpers = {
  jsonArrayFrom,
  serializeJsonArray,
  parseJsonObject,
  parseJsonArray,
  toDbBool,
  fromDbBool,
  ...makeDialectSqlHelpers('sqlite3'),
};
export type DbHelpers = typeof dbHelpers;
