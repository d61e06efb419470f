/*
 * Converts the filters of the patients' list between a sparse object, which names only active
 * filters, and flat parameters, in which each key is present. Texts from the address, read with
 * `patientFiltersParsers`, and stored values, read by `sanitizePersistedParams`, both become
 * parameters first, and `paramsToFilters` then turns them into filters. `filtersToParams` goes the
 * other way. `changeFilters` builds the sparse object for changes and for reading alike, so the
 * rule that `clear` stands alone is kept in one place.
 */
import { listOrNull } from '#/library/lists/selections';
import {
  createEnumArrayParser,
  parseAsBoolean,
  parseAsInteger,
  parseAsNullableUUIDArray,
} from '#/library/lists/urlState/parsers';

/**
 * The type `AgeBand`, the address parser and the check of stored values all derive from this list.
 * A new key also needs a range below, which the compiler demands.
 */
export const AGE_PRESET_KEYS = ['children', 'teens', 'adults', 'seniors'] as const;
export type AgeBand = (typeof AGE_PRESET_KEYS)[number];

/** In whole years, both inclusive. */
export const AGE_PRESET_RANGES: Readonly<Record<AgeBand, { min: number; max: number | null }>> = {
  children: { min: 0, max: 12 },
  teens: { min: 13, max: 17 },
  adults: { min: 18, max: 64 },
  seniors: { min: 65, max: null },
};

export const PATIENT_GENDERS = ['m', 'f', 'unset'] as const;
export type PatientGender = (typeof PATIENT_GENDERS)[number];

/**
 * Both ends are required here, whereas in the parameters each can be null on its own.
 */
export type AgeRange = { min: number; max: number; includeUnsetDob?: boolean };

/**
 * A new flag also needs an entry in `defaultParams`, which the compiler demands, and one in
 * `patientFiltersParsers`, whose declaration has no type that would demand it.
 */
const FLAGS = [
  'treatmentCompleted',
  'today',
  'thisWeek',
  'nextWeek',
  'overdue',
  'hasBalance',
  'archived',
  'unsetDob',
] as const;
type Flag = (typeof FLAGS)[number];

/** The filters of the patients' list. Only active ones are present; without any, there is only `clear`. */
export type PatientFilters = { [Key in Flag]?: boolean } & {
  clear?: boolean;
  assignedToMemberIds?: string[];
  labelIds?: string[];
  ageBands?: AgeBand[];
  gender?: PatientGender[];
  ageRange?: AgeRange;
};

/** The filters as the address and the device's storage hold them, one parameter per value. */
export type PatientFilterParams = Record<Flag | 'ageIncludeUnsetDob', boolean> & {
  /** A null in the list is an empty entry in the address. */
  assignedToMemberIds: (string | null)[] | null;
  labelIds: (string | null)[] | null;
  ageBands: AgeBand[] | null;
  gender: PatientGender[] | null;
  ageMin: number | null;
  ageMax: number | null;
};

export const patientFiltersParsers = {
  treatmentCompleted: parseAsBoolean,
  today: parseAsBoolean,
  thisWeek: parseAsBoolean,
  nextWeek: parseAsBoolean,
  overdue: parseAsBoolean,
  hasBalance: parseAsBoolean,
  archived: parseAsBoolean,
  unsetDob: parseAsBoolean,
  assignedToMemberIds: parseAsNullableUUIDArray,
  labelIds: parseAsNullableUUIDArray,
  ageBands: createEnumArrayParser(AGE_PRESET_KEYS),
  gender: createEnumArrayParser(PATIENT_GENDERS),
  ageMin: parseAsInteger,
  ageMax: parseAsInteger,
  ageIncludeUnsetDob: parseAsBoolean,
};

export const defaultParams = (): PatientFilterParams => ({
  treatmentCompleted: false,
  today: false,
  thisWeek: false,
  nextWeek: false,
  overdue: false,
  hasBalance: false,
  archived: false,
  unsetDob: false,
  assignedToMemberIds: null,
  labelIds: null,
  ageBands: null,
  gender: null,
  ageMin: null,
  ageMax: null,
  ageIncludeUnsetDob: false,
});

/**
 * An `ageRange` is an object, so `{ min: 0, max: 5 }` is active in spite of its zero.
 */
const isActive = (value: unknown) => Boolean(value) && !(Array.isArray(value) && value.length === 0);

/** The filters after a change. A value that is false, empty or undefined removes its filter. */
export const changeFilters = (
  { clear: _, ...filters }: PatientFilters,
  change: Omit<PatientFilters, 'clear'>,
): PatientFilters => {
  // `change` is spread last, so an explicit `overdue: undefined` overwrites an earlier true and is
  // then filtered out. A key that is missing from `change` keeps its former value.
  const active = Object.entries({ ...filters, ...change }).filter(([, value]) => isActive(value));
  return active.length > 0 ? Object.fromEntries(active) : { clear: true };
};

/**
 * A null list becomes undefined, and `[null]` becomes an empty list; `changeFilters` removes both.
 */
const withoutGaps = (ids: PatientFilterParams['labelIds']) => ids?.filter((id) => id !== null);

export const paramsToFilters = (params: PatientFilterParams): PatientFilters => {
  const { ageMin, ageMax, ageIncludeUnsetDob, assignedToMemberIds, labelIds, ageBands, gender, ...flags } = params;
  // The flags serve as the former filters and the rest as the change, so false flags and empty
  // lists drop out in one pass. An `ageMin` of 20 with an `ageMax` of null gives no `ageRange`.
  // The comparison is with null because 0 is a valid age.
  return changeFilters(flags, {
    assignedToMemberIds: withoutGaps(assignedToMemberIds),
    labelIds: withoutGaps(labelIds),
    ageBands: ageBands ?? undefined,
    gender: gender ?? undefined,
    ageRange:
      ageMin === null || ageMax === null
        ? undefined
        : { min: ageMin, max: ageMax, ...(ageIncludeUnsetDob && { includeUnsetDob: true }) },
  });
};

export const filtersToParams = (filters: PatientFilters): PatientFilterParams => {
  const params = defaultParams();
  // `clear` wins over whatever else the object has.
  if (filters.clear) return params;
  // Absent flags must become false, since the parameters have no undefined values.
  for (const flag of FLAGS) params[flag] = Boolean(filters[flag]);
  const { ageRange } = filters;
  return {
    ...params,
    assignedToMemberIds: listOrNull(filters.assignedToMemberIds),
    labelIds: listOrNull(filters.labelIds),
    ageBands: listOrNull(filters.ageBands),
    gender: listOrNull(filters.gender),
    ageMin: ageRange?.min ?? null,
    ageMax: ageRange?.max ?? null,
    ageIncludeUnsetDob: Boolean(ageRange?.includeUnsetDob),
  };
};

/**
 * Goes through the filters instead of comparing with the defaults, so parameters that filter
 * nothing, such as an `ageMin` of 7 alone or a `labelIds` of `[null]`, count as clear too.
 */
export const isClearState = (params: PatientFilterParams) => Boolean(paramsToFilters(params).clear);

const among =
  <Value>(allowed: readonly Value[]) =>
  (value: unknown): value is Value =>
    (allowed as readonly unknown[]).includes(value);
/**
 * Stored ids are only checked to be texts; unlike the address parser, this doesn't drop a text
 * that is no UUID.
 */
const isText = (value: unknown): value is string => typeof value === 'string';

/** Reads stored filters, also from older versions, and drops invalid values. */
export const sanitizePersistedParams = (value: unknown): PatientFilterParams => {
  // Null and plain texts are read as an empty object, which leads to the defaults.
  const stored = (value && typeof value === 'object' ? value : {}) as Record<string, unknown>;
  const itemsOf = <Item>(key: string, isItem: (item: unknown) => item is Item) => {
    // Invalid items are dropped one by one, so `['teens', 'elders']` keeps `teens`. A value that
    // isn't an array, such as `gender: 'm'`, gives null, and so does a list with nothing valid
    // left.
    const items = stored[key];
    return Array.isArray(items) ? listOrNull(items.filter(isItem)) : null;
  };
  // `Number.isInteger` converts nothing, so the text `'7'` gives null, as do 9.5 and a missing
  // key. Negative integers pass.
  const yearsOf = (key: string) => (Number.isInteger(stored[key]) ? (stored[key] as number) : null);
  const params = defaultParams();
  // Only a real true counts; the text `'true'` gives false.
  for (const flag of [...FLAGS, 'ageIncludeUnsetDob'] as const) params[flag] = stored[flag] === true;
  return {
    ...params,
    assignedToMemberIds: itemsOf('assignedToMemberIds', isText),
    labelIds: itemsOf('labelIds', isText),
    ageBands: itemsOf('ageBands', among(AGE_PRESET_KEYS)),
    gender: itemsOf('gender', among(PATIENT_GENDERS)),
    ageMin: yearsOf('ageMin'),
    ageMax: yearsOf('ageMax'),
  };
};
