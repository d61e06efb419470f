/*
 * Turns records of filter values into names of fields, for events that tell how lists are
 * filtered. Both the comparison of two records and the count of one pick their keys with isOn,
 * which weighs a value against its default. The keys then go through fieldsOf, where the options
 * may join several keys into one field or drop a key.
 */
import { isSameContent } from '#/utils/isSameContent';

type Filters = Readonly<Record<string, unknown>>;

export type FilterFieldOptions = {
  /** The field that a key belongs to; null leaves the key out. */
  fieldOf?: (key: string) => string | null;
  defaults?: Filters;
};

export const isActiveFilterValue = (value: unknown) =>
  value != null && value !== false && value !== '' && !(Array.isArray(value) && value.length === 0);

const isOn = (key: string, value: unknown, defaults: Filters = {}) => {
  // A key without a default is on as soon as it holds something: 0 does, while false, '' and [] do
  // not.
  if (!(key in defaults)) return isActiveFilterValue(value);
  const usual = defaults[key];
  // With a default, emptying counts too: [] is on where ['x'] is usual. Two empty values, such as
  // null and [], stay off however they compare.
  return (isActiveFilterValue(value) || isActiveFilterValue(usual)) && !isSameContent(value, usual);
};

const sameKey = (key: string) => key;

/**
 * A null becomes an empty array, which flatMap swallows; the Set keeps 'dates' once when both
 * startDate and endDate give it.
 */
const fieldsOf = (keys: readonly string[], { fieldOf = sameKey }: FilterFieldOptions) => [
  ...new Set(keys.flatMap((key) => fieldOf(key) ?? [])),
];

/** The fields that a change concerns, each once. */
export const changedFilterFields = (previous: Filters, next: Filters, options: FilterFieldOptions = {}) => {
  // Keys of the new record come first, then those found in the old one alone, and the fields keep
  // that order.
  const keys = [...new Set([...Object.keys(next), ...Object.keys(previous)])].filter(
    (key) =>
      (isOn(key, previous[key], options.defaults) || isOn(key, next[key], options.defaults)) &&
      !isSameContent(previous[key], next[key]),
  );
  return fieldsOf(keys, options);
};

export const countActiveFilterFields = (filters: Filters, options: FilterFieldOptions = {}) =>
  fieldsOf(
    Object.keys(filters).filter((key) => isOn(key, filters[key], options.defaults)),
    options,
  ).length;

export const dateRangeFieldOf = (key: string) => (key === 'startDate' || key === 'endDate' ? 'dates' : key);
export const DATE_RANGE_FILTERS: FilterFieldOptions = { fieldOf: dateRangeFieldOf };

const SHORT_NAMES: Readonly<Record<string, string>> = { From: 'dates', To: 'dates', Cur: 'currency' };

/** For pages with tabs, whose keys begin with their tab's letter; the keys of other tabs are left out. */
export const prefixedTabFieldOf = (keys: readonly string[]) => (key: string) => {
  if (!keys.includes(key)) return null;
  // "wPatients" gives "Patients" and then "patients"; "wCur" gives "Cur", which the table turns
  // into "currency".
  const name = key.slice(1);
  return SHORT_NAMES[name] ?? name.charAt(0).toLowerCase() + name.slice(1);
};
