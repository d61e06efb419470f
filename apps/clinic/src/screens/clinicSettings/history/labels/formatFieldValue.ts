/*
 * Turns the stored value of a column into the text that the clinic's history shows.
 * `formatFieldValue` deals in turn with pricing units, missing values, days and times, currencies
 * and questionnaires, and leaves the rest to `formatOne`, which also formats each element of an
 * array. The order matters, since a later step would misread some values that an earlier one
 * catches. Text that no rule recognises comes back unchanged, while an object or an id without a
 * name is never shown raw. The `Intl` formatters are kept by locale, because they are slow to
 * make.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { currencyLongName } from '@quorvelane/domain/currencyNames';
import { DAY_MS } from '@quorvelane/domain/durations';
import { type Column, describe, isTableName } from '@quorvelane/domain/tables';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import {
  LAB_SERVICE_PRICING_UNIT_OPTIONS,
  parsePricingUnit,
  SERVICE_PRICING_UNIT_OPTIONS,
} from '#/records/services/unitPricing';
import { type ToothId, type ToothNumberingSystem, toothIds } from '#/records/teeth/toothIds';
import { toothNumberText } from '#/records/teeth/toothNumbers';
import { getColorName } from '#/utils/colorNames';
import { keepHourWhole } from '#/utils/keepHourWhole';
import { memoize } from '#/utils/memoize';
import { Temporal } from '#/utils/plainDates';
import { answersText, questionsText } from './documentText';
import { valueText } from './valueTexts';

/** The context that some values need to be formatted. */
export type ValueSurroundings = {
  /** The names of rows and members by id: an id itself is never shown. */
  names?: Readonly<Record<string, string>>;
  /** The whole row: its `type` says whether a discount is an amount or a percentage. */
  row?: Readonly<Record<string, unknown>>;
  toothNumbering?: ToothNumberingSystem;
};

export const EMPTY_VALUE = 'لا يوجد';
const UNNAMED = 'غير معروف';
const SEPARATOR = '، ';

/**
 * Matched by column name alone, so these names mean a currency in whichever table they occur.
 * `PHONE_FIELDS` needs the table too, because `value` is also the column of a discount.
 */
const CURRENCY_FIELDS: ReadonlySet<string> = new Set([
  'currency',
  'default_currency',
  'preferred_display_currency',
  'one_of_currency',
  'equals_x_of_currency',
  'enabled_currencies',
]);
const PHONE_FIELDS: ReadonlySet<string> = new Set([
  'patient_phone_numbers.value',
  'org_phone_numbers.value',
  'labs.phone_numbers',
  'user_organization_invites.invited_phone',
]);

/**
 * Checks the form only: `2026-13-01` passes here and is refused when `formatDay` parses it.
 */
const DAY = /^\d{4}-\d{2}-\d{2}$/;
const TIME_OF_DAY = /^\d{2}:\d{2}(:\d{2})?$/;
const ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

const numberFormatter = memoize((locale: string) => new Intl.NumberFormat(locale));
const shareFormatter = memoize(
  (locale: string) => new Intl.NumberFormat(locale, { style: 'percent', maximumFractionDigits: 2 }),
);
/**
 * UTC matches the UTC midnight that `formatDay` computes; in the device's zone, places west of
 * Greenwich would show the day before.
 */
const dayFormatter = memoize(
  (locale: string) =>
    new Intl.DateTimeFormat(locale, { year: 'numeric', month: 'long', day: 'numeric', timeZone: 'UTC' }),
);
const timeOfDayFormatter = memoize(
  (locale: string) => new Intl.DateTimeFormat(locale, { hour: 'numeric', minute: '2-digit', timeZone: 'UTC' }),
);
/** A formatter keeps the time zone in which it was made, so a device that travels needs another one. */
const timestampFormatter = memoize(
  (locale: string, _deviceZone: string) =>
    new Intl.DateTimeFormat(locale, {
      year: 'numeric',
      month: 'long',
      day: 'numeric',
      hour: 'numeric',
      minute: '2-digit',
    }),
);

export const formatTimestamp = (timestamp: string, locale: string): string => {
  const instant = new Date(timestamp);
  if (Number.isNaN(instant.getTime())) return timestamp;
  // The zone is read at each call and passed only as part of the cache key; the formatter itself
  // picks up the device's zone when it is made.
  const text = timestampFormatter(locale, Temporal.Now.timeZoneId()).format(instant);
  // The day stays on the line of its month: beside an arrow, it would seem to belong to the former date.
  return keepHourWhole(text).replace(' ', '\u00a0');
};

/**
 * Gives undefined for a day that can't be parsed, so that callers choose the fallback. With
 * `daysBefore` 1, `2026-03-02` becomes 1 March; whole days can be subtracted because UTC has no
 * clock changes.
 */
const formatDay = (day: string, locale: string, daysBefore = 0): string | undefined => {
  const midnight = Date.parse(`${day}T00:00:00Z`) - daysBefore * DAY_MS;
  return Number.isNaN(midnight) ? undefined : dayFormatter(locale).format(midnight);
};

/**
 * `_at` is included because such a column can hold a bare day, which is then told without an hour.
 * `formatTimestamp` would read it as midnight UTC and could show the day before.
 */
const isDayField = (field: string) => field.endsWith('_date') || field.endsWith('_at') || field === 'date_of_birth';

/** The elements of an array, or of one written as "{USD,SYP}". */
const bracedCodes = (value: unknown): unknown[] | undefined => {
  if (Array.isArray(value)) return value;
  const text = typeof value === 'string' ? value.trim() : '';
  if (!text.startsWith('{') || !text.endsWith('}')) return undefined;
  // `{USD,"EUR"}` gives `USD` and `EUR`, and `{}` gives an empty list, as the filter drops the
  // empty piece. A comma always separates, even within quotes, which is enough for codes.
  return text
    .slice(1, -1)
    .split(',')
    .map((code) => code.trim().replace(/^"|"$/g, ''))
    .filter(Boolean);
};

const formatCurrencies = (value: unknown, locale: string): string =>
  (bracedCodes(value) ?? [value])
    .map((code) => {
      if (typeof code === 'string') return currencyLongName(code, locale);
      // `typeof null` is `object` too, so an empty element gets the same text as a record.
      return typeof code === 'object' ? EMPTY_VALUE : String(code);
    })
    .join(SEPARATOR);

const INSTANT = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}/;

/**
 * An answer has no column that tells its type, so its form alone decides whether it is a day or an
 * instant.
 */
const sayAnswer = (answer: string | number, locale: string): string => {
  if (typeof answer === 'number') return numberFormatter(locale).format(answer);
  if (DAY.test(answer)) return formatDay(answer, locale) ?? answer;
  return INSTANT.test(answer) ? formatTimestamp(answer, locale) : answer;
};

/**
 * Undefined for a table or column that isn't described, hence the `column?.` in the formatter. The
 * check for own keys keeps a field such as `toString` from finding an inherited member.
 */
const columnOf = (tableName: string, field: string): Column | undefined => {
  const columns = isTableName(tableName) ? describe(tableName).columns : {};
  return Object.hasOwn(columns, field) ? columns[field] : undefined;
};

const isTooth = (value: string): value is ToothId => (toothIds as readonly string[]).includes(value);

/**
 * The text of one value of a column, as people of the clinic would say it.
 *
 *     formatFieldValue('patient_profiles', 'gender', 'f', 'ar-SY') // 'أنثى'
 */
export const formatFieldValue = (
  tableName: string,
  field: string,
  value: unknown,
  locale: string,
  { names, row, toothNumbering = 'iso_3950' }: ValueSurroundings = {},
): string => {
  // Has to precede the check for null, because a missing unit has a meaning of its own: in
  // `lab_services` it is the price of the whole service.
  if (
    field === 'unit' &&
    (tableName === 'treatment_type_organization_customizations' || tableName === 'lab_services')
  ) {
    const options = tableName === 'lab_services' ? LAB_SERVICE_PRICING_UNIT_OPTIONS : SERVICE_PRICING_UNIT_OPTIONS;
    const unit = parsePricingUnit(typeof value === 'string' ? value : null);
    return options.find((option) => option.value === unit)?.label ?? EMPTY_VALUE;
  }
  // An empty string goes on from here, so an emptied note stays empty instead of becoming "لا
  // يوجد".
  if (value === null || value === undefined) return EMPTY_VALUE;

  const column = columnOf(tableName, field);
  if (typeof value === 'string') {
    if (DAY.test(value) && isDayField(field)) {
      // An `end_date` is the day after the last one, which people are told.
      const day = formatDay(value, locale, field === 'end_date' ? 1 : 0);
      if (day) return day;
    }
    if (TIME_OF_DAY.test(value) && column?.kind === 'time') {
      // The last minute of a day stands for midnight, which a period of work can't store.
      if (field === 'ends_at' && value.startsWith('23:59')) return 'منتصف الليل';
      // The seconds are cut off: `09:30:00` becomes `1970-01-01T09:30:00Z`, and formatting in UTC
      // gives the same hour on every device.
      return keepHourWhole(timeOfDayFormatter(locale).format(new Date(`1970-01-01T${value.slice(0, 5)}:00Z`)));
    }
    if (field.endsWith('_at') || column?.kind === 'instant') return formatTimestamp(value, locale);
  }
  if (CURRENCY_FIELDS.has(field)) return formatCurrencies(value, locale);

  const formatOne = (one: unknown): string => {
    if (typeof one === 'boolean') return one ? 'نعم' : 'لا';
    if (typeof one === 'number') {
      if (column?.isShare) return shareFormatter(locale).format(one);
      const isPercent = tableName === 'treatment_discounts' && field === 'value' && row?.type === 'ratio';
      // The percent style multiplies by 100, so a discount of 10 is divided first; a share such as
      // 0.4 is passed as it is.
      if (isPercent) return shareFormatter(locale).format(one / 100);
      return (column?.isAmount ? createLocaleFormatters({ locale }).amountFormatter : numberFormatter(locale)).format(
        one,
      );
    }
    if (typeof one !== 'string') return one === null || one === undefined ? EMPTY_VALUE : '';
    if (column?.values === 'ToothId' && isTooth(one)) {
      return toothNumberText(one, toothNumbering, numberFormatter(locale));
    }
    // Names come before the test for an id, which would otherwise call every row unknown.
    if (names && Object.hasOwn(names, one)) return names[one] as string;
    if (ID.test(one)) return UNNAMED;
    if (field.endsWith('hex_color') || field === 'color') return getColorName(one);
    if (PHONE_FIELDS.has(`${tableName}.${field}`)) return isolateLtr(one);
    if (field === 'org_local_id') return withLocalDigits(one, numberFormatter(locale));
    const values = field === 'roles' ? 'user_organization_roles' : column?.values;
    return valueText(`${tableName}.${field}`, values, one) ?? one;
  };

  // `||` rather than `??`: a document that yields no text gives an empty string, which also has to
  // become "لا يوجد".
  if (field === 'questionnaire_json') return questionsText(value) || EMPTY_VALUE;
  if (field === 'response_json') return answersText(value, (one) => sayAnswer(one, locale)) || EMPTY_VALUE;
  return Array.isArray(value) ? value.map(formatOne).join(SEPARATOR) : formatOne(value);
};
