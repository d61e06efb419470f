/*
 * Decides in which order a list is shown and which choices are kept. Filters become a text key,
 * the choice stored under it is checked against the orders offered now, and without a usable one
 * the first of these applies. The functions change none of their arguments: a new choice gives a
 * new record, in which an entry's place tells how recently it was chosen.
 */
import { hasActiveFilters } from '../urlState/hasActiveFilters';

/** Stands for no choice: the list is in the first order that it offers. */
export const AUTO_SORT = 'auto';
export type SortSelection<Key extends string> = Key | typeof AUTO_SORT;

/** The order chosen for each combination of filters; the latest choice stands last. */
export type SortSelections = Readonly<Record<string, string>>;

export const DEFAULT_MAX_REMEMBERED_SCOPES = 50;

export const resolveSortSelection = <Key extends string>(
  stored: unknown,
  options: readonly Key[],
): SortSelection<Key> => options.find((key) => key === stored) ?? AUTO_SORT;

export const resolveSort = <Key extends string>(options: readonly Key[], selection: string | null | undefined): Key => {
  const [first] = options;
  if (first === undefined) throw new Error('resolveSort: no sort options offered');
  return options.find((key) => key === selection) ?? first;
};

export const rememberSortSelection = (
  selections: SortSelections,
  scopeKey: string,
  key: string,
  max = DEFAULT_MAX_REMEMBERED_SCOPES,
): SortSelections => {
  // The scope is taken out before it is added again at the end. Overwritten in place, it would
  // keep its old position, and slice(-max) could drop a choice that was just made.
  const others = Object.entries(selections).filter(([scope]) => scope !== scopeKey);
  if (key === AUTO_SORT) return Object.fromEntries(others);
  return Object.fromEntries([...others, [scopeKey, key] as const].slice(-max));
};

const byKey = ([one]: [string, unknown], [other]: [string, unknown]) => one.localeCompare(other);

const normalize = (value: unknown) => {
  // Copied first, because sort works in place and the array belongs to the caller's filters.
  if (Array.isArray(value)) return [...value].sort();
  return value && typeof value === 'object' ? Object.fromEntries(Object.entries(value).sort(byKey)) : value;
};

/** The same text for the same filters, in whatever order they were set. */
export const getSortScopeKey = (
  filters: Readonly<Record<string, unknown>>,
  { ignoreKeys = [] }: { ignoreKeys?: readonly string[] } = {},
): string => {
  const entries = Object.entries(filters)
    .filter(([key, value]) => hasActiveFilters({ value }) && !ignoreKeys.includes(key))
    .map(([key, value]): [string, unknown] => [key, normalize(value)])
    .sort(byKey);
  return entries.length === 0 ? 'all' : JSON.stringify(entries);
};

type MenuOptions<Key extends string> = {
  options: readonly Key[];
  getLabel: (key: Key) => string;
  autoLabel?: string;
};

/**
 * Throws for an empty list of options, since the automatic entry is labelled with the first one.
 */
export const getSortMenuEntries = <Key extends string>({
  options,
  getLabel,
  autoLabel = 'تلقائي',
}: MenuOptions<Key>): { key: SortSelection<Key>; label: string }[] => [
  { key: AUTO_SORT, label: `${autoLabel} (${getLabel(resolveSort(options, AUTO_SORT))})` },
  ...options.map((key) => ({ key, label: getLabel(key) })),
];

/**
 * Matches only at the start of a key and in lower case: "newestFirst" gives "desc", "name" gives
 * "asc".
 */
const FALLING = /^(recently|newest|latest|largest|highest|most)/;

export const sortKeyDirection = (key: string) => (FALLING.test(key) ? 'desc' : 'asc');
