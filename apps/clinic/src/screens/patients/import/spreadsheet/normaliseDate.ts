import { foldText } from '@quorvelane/domain/arabic';
import { DAY_MS } from '@quorvelane/domain/durations';
import { type CellValue, EPOCH_MS } from './readWorkbook';

/** Earlier years belong to other calendars, or to a time of day without a date. */
const FIRST_YEAR = 1900;
const LAST_YEAR = 2100;
/** Years of two digits: 29 is 2029, 30 is 1930. */
const FIRST_OF_LAST_CENTURY = 30;

const toDate = (year: number, month: number, day: number) => {
  const full = year >= 100 ? year : year + (year >= FIRST_OF_LAST_CENTURY ? 1900 : 2000);
  if (full < FIRST_YEAR || full > LAST_YEAR || month < 1 || month > 12 || day < 1 || day > 31) return undefined;
  return [full, month, day].map((part) => String(part).padStart(2, '0')).join('-');
};

const toUtcDate = (time: number) => {
  const date = new Date(time);
  return toDate(date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate());
};

/** Months as they are called in the Levant, in Egypt, in the Maghreb and in English. */
const MONTH_LOCALES = ['ar-SY', 'ar-EG', 'ar-DZ', 'ar-MA', 'en'];
let months: Map<string, number> | undefined;

const monthOf = (name: string) => {
  months ??= new Map(
    MONTH_LOCALES.flatMap((locale) =>
      (['long', 'short'] as const).flatMap((style) => {
        const format = new Intl.DateTimeFormat(locale, { month: style, timeZone: 'UTC' });
        return Array.from({ length: 12 }, (_, month): [string, number] => [
          foldText(format.format(Date.UTC(2000, month, 15))),
          month + 1,
        ]);
      }),
    ),
  );
  return months.get(name) ?? 0;
};

type Parts = readonly [year: string | undefined, month: string | undefined, day: string | undefined];

/** The ways in which dates are written. A time of day behind them is ignored. */
const FORMS: readonly (readonly [RegExp, (parts: readonly string[]) => Parts])[] = [
  [/^(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})(?:[t م].*)?$/, ([, year, month, day]) => [year, month, day]],
  [/^(\d{1,2})[-/.](\d{1,2})[-/.](\d{4}|\d{2})(?:[ م].*)?$/, ([, day, month, year]) => [year, month, day]],
  [/^(\d{1,2})[-/. ]+(\p{L}[\p{L} ]*?)[-/.,، ]+(\d{4}|\d{2})$/u, ([, day, month, year]) => [year, month, day]],
  [/^(\p{L}[\p{L} ]*?)[. ]+(\d{1,2})[,، ]+(\d{4})$/u, ([, month, day, year]) => [year, month, day]],
  [/^(\d{4})$/, ([, year]) => [year, '1', '1']],
];

const readText = (text: string) => {
  for (const [form, partsOf] of FORMS) {
    const found = form.exec(text);
    if (!found) continue;
    const [year, month = '', day] = partsOf(found);
    return toDate(Number(year), /^\d/.test(month) ? Number(month) : monthOf(month), Number(day));
  }
  return undefined;
};

/** The date in a cell, as "1990-03-05". The day may be one that its month doesn't have. */
export const normaliseDate = (value: CellValue | undefined): string | undefined => {
  if (value instanceof Date) return toUtcDate(value.getTime());
  // Spreadsheets store a date as a number of days. A small number is a year of birth.
  if (typeof value === 'number' && value > LAST_YEAR) return toUtcDate(EPOCH_MS + value * DAY_MS);
  return readText(
    foldText(String(value ?? ''))
      .trim()
      .replace(/\s*([-./\\])\s*/g, (_, separator) => (separator === '\\' ? '/' : separator)),
  );
};
