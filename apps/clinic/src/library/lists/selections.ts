import { hasActiveFilters } from './urlState/hasActiveFilters';

/** What a change of a selection has added and removed. */
export const diffSelection = <Value>(previous: readonly Value[], next: readonly Value[]) => ({
  added: next.filter((value) => !previous.includes(value)),
  removed: previous.filter((value) => !next.includes(value)),
});

/** The pill that is chosen while nothing narrows a list, and that clears all filters. */
export const RESET_VALUE = 'reset';

/** The chosen values that begin with the prefix, without it. */
export const valuesAfter = (prefix: string, selection: readonly string[]) =>
  selection.filter((value) => value.startsWith(prefix)).map((value) => value.slice(prefix.length));

/** An empty list narrows nothing: it is stored as none. */
export const listOrNull = <Item>(items: readonly Item[] | null | undefined): Item[] | null =>
  items?.length ? [...items] : null;

/** The change that empties the keys of a `useUrlState`. */
export const clearKeys = <const Key extends string>(keys: readonly Key[]) =>
  Object.fromEntries(keys.map((key) => [key, null])) as Record<Key, null>;

export const areKeysEmpty = <const Key extends string>(
  values: Readonly<Partial<Record<Key, unknown>>>,
  keys: readonly Key[],
) => !hasActiveFilters(Object.fromEntries(keys.map((key) => [key, values[key]])));
