import { roundToCents } from '@quorvelane/domain/currencies';
import {
  currencyLongName,
  currencySymbol,
  intlCurrencyCodeFor,
  sypSymbolSuffix,
} from '@quorvelane/domain/currencyNames';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { createLocaleFormatters } from '../locale/createLocaleFormatters';
import type { ColumnType, ExportCell } from './ExportConfig';

const CALENDAR_DATE = /^\d{4}-\d{2}-\d{2}$/;

/**
 * An instant's local date and time, written as if they were UTC, since spreadsheets know no time zones. A calendar date
 * stays the day that it is.
 */
const toWallClock = (raw: string | Date, type: 'date' | 'datetime'): Date | null => {
  const isCalendarDate = typeof raw === 'string' && CALENDAR_DATE.test(raw);
  const instant = new Date(raw);
  if (Number.isNaN(instant.getTime())) return null;
  const shown = new Date(instant.getTime() - (isCalendarDate ? 0 : instant.getTimezoneOffset() * MINUTE_MS));
  if (type === 'date') shown.setUTCHours(0, 0, 0, 0);
  return shown;
};

const nameCurrency = (code: string, locale: string) => (code ? currencyLongName(code, locale) : '');

const numberIn = (raw: ExportCell['raw']) => {
  const value = typeof raw === 'string' && raw.trim() ? Number(raw) : raw;
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
};

/** The type of a cell: a calendar date in a column of times is written without a time. */
export const cellType = ({ raw }: ExportCell, type: ColumnType): ColumnType =>
  type === 'datetime' && typeof raw === 'string' && CALENDAR_DATE.test(raw) ? 'date' : type;

/** A cell as a spreadsheet keeps it: a date or a number to calculate with, else a text; null for an empty cell. */
export const toExcelValue = ({ raw, currency = '' }: ExportCell, type: ColumnType, locale: string) => {
  if (raw === null || raw === undefined || raw === '') return null;
  if (type === 'currencyName') return nameCurrency(currency, locale);
  if ((type === 'date' || type === 'datetime') && (typeof raw === 'string' || raw instanceof Date)) {
    return toWallClock(raw, type) ?? String(raw);
  }
  if (type === 'text') return raw instanceof Date ? raw.toISOString() : String(raw);
  return numberIn(raw) ?? String(raw);
};

/** How a spreadsheet shows a number or a date; undefined leaves it to the program. */
export const toExcelFormat = (type: ColumnType, value: number | null, currency: string | undefined, locale: string) => {
  if (type === 'date') return 'yyyy-mm-dd';
  if (type === 'datetime') return 'yyyy-mm-dd hh:mm';
  if (value === null) return undefined;
  if (type === 'share') return Number.isInteger(roundToCents(value * 100)) ? '0%' : '0.00%';
  if (type !== 'currency') return undefined;
  const digits = Number.isInteger(value) ? '#,##0' : '#,##0.00';
  return currency ? `${digits} "${currencySymbol(currency, locale, 'old').replaceAll('"', '')}"` : digits;
};

// Isolated from the text around them, an amount's minus and currency sign stay on their side of it.
const ISOLATE = '\u2068';
const END_ISOLATE = '\u2069';

/** A cell as people read it on paper. */
export const toDisplayText = (cell: ExportCell, columnType: ColumnType, locale: string): string => {
  const type = cellType(cell, columnType);
  const value = toExcelValue(cell, type, locale);
  if (value === null) return '';
  if (value instanceof Date) {
    const time = type === 'datetime' ? ({ hour: '2-digit', minute: '2-digit' } as const) : {};
    const { format } = dateFormatOf(locale, type, time);
    return format(value);
  }
  if (typeof value === 'string') return value;
  const { currencyFormatterOf, numberFormatter, amountFormatter, shareFormatter } = createLocaleFormatters({ locale });
  if (type === 'share') return shareFormatter.format(value);
  if (type !== 'currency') return numberFormatter.format(value);
  if (!cell.currency) return amountFormatter.format(value);
  const amount = currencyFormatterOf(intlCurrencyCodeFor(cell.currency, 'USD')).format(value);
  return `${ISOLATE}${amount}${sypSymbolSuffix(cell.currency, 'old')}${END_ISOLATE}`;
};

const dateFormats = new Map<string, Intl.DateTimeFormat>();

const dateFormatOf = (locale: string, type: ColumnType, time: Intl.DateTimeFormatOptions) => {
  const key = `${locale} ${type}`;
  const known =
    dateFormats.get(key) ??
    new Intl.DateTimeFormat(locale, { timeZone: 'UTC', year: 'numeric', month: 'numeric', day: 'numeric', ...time });
  dateFormats.set(key, known);
  return known;
};
