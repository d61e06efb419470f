import { type RawBuilder, sql } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('PowerSync');

/** A part of an SQL fragment: another fragment, a column's reference, or a value. */
type Embedded = unknown;

/** The SQL that differs between dialects. */
export const makeDialectSqlHelpers = (_dialect: 'sqlite3') => ({
  /** The calendar date of an instant in the device's time zone. */
  localDate: (instant: Embedded): RawBuilder<string> => sql`date(${instant}, 'localtime')`,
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
