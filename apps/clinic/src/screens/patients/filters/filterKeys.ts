/*
 * Translates between the patient filters and the flat string keys that the pills and the menu work
 * with. `pillKeysOf` and `menuKeysOf` list the keys that are on; `pressPills` and `applyMenuKey`
 * go the other way and hand a change to `changeFilters`, except that `clear` replaces all filters.
 * The pills report their whole new selection, so a press is found by comparing it with the drawn
 * one, while the menu reports the single chosen key.
 */
import {
  AGE_PRESET_KEYS,
  changeFilters,
  PATIENT_GENDERS,
  type PatientFilters,
} from '#/records/patients/list/patientFilters';

/** The keys of the choices in the pills and in the menu. */
export const FLAG_KEYS = ['overdue', 'hasBalance', 'treatmentCompleted'] as const;
const PERIOD_KEYS = ['today', 'thisWeek', 'nextWeek'] as const;
export const STATUS_PREFIX = 'status.';
export const GENDER_PREFIX = 'gender.';
export const AGE_PREFIX = 'age.';
/** For the menu alone: the key of a doctor's pill is the bare id. */
export const MEMBER_PREFIX = 'member.';
export const ACTIVE_STATUS = `${STATUS_PREFIX}active`;
export const ARCHIVED_STATUS = `${STATUS_PREFIX}archived`;
export const ANY_GENDER = `${GENDER_PREFIX}all`;
export const ANY_AGE = `${AGE_PREFIX}any`;
export const UNSET_AGE = `${AGE_PREFIX}unset`;
export const CUSTOM_AGE = `${AGE_PREFIX}custom`;

const PREFIXES = [STATUS_PREFIX, GENDER_PREFIX, AGE_PREFIX];
const WORDS: readonly string[] = ['clear', ...FLAG_KEYS, ...PERIOD_KEYS];
/**
 * Doctors' pills have no prefix, so an id is whatever no fixed word or prefix claims. A new pill
 * key has to appear in `WORDS` or `PREFIXES`, or it would end up in `assignedToMemberIds`.
 */
const isMember = (key: string) => !WORDS.includes(key) && !PREFIXES.some((prefix) => key.startsWith(prefix));

type Change = Omit<PatientFilters, 'clear'>;

const NO_AGE_FILTER: Change = { ageBands: undefined, unsetDob: undefined, ageRange: undefined };

/**
 * Picks the age bands out of mixed keys: `age.teens` gives `teens`, while others such as
 * `age.unset` or `overdue` fall away because `flatMap` flattens the empty list.
 */
const bandsIn = (keys: readonly string[]) =>
  keys.flatMap((key) => AGE_PRESET_KEYS.find((band) => key === AGE_PREFIX + band) ?? []);

const ageKeysOf = ({ ageBands = [], unsetDob, ageRange }: PatientFilters) => {
  const keys = [
    ...ageBands.map((band) => AGE_PREFIX + band),
    ...(unsetDob ? [UNSET_AGE] : []),
    ...(ageRange ? [CUSTOM_AGE] : []),
  ];
  return keys.length > 0 ? keys : [ANY_AGE];
};

/** The keys of the chosen pills. */
export const pillKeysOf = (filters: PatientFilters): string[] => [
  ...(['clear', ...FLAG_KEYS, ...PERIOD_KEYS] as const).filter((key) => filters[key]),
  filters.archived ? ARCHIVED_STATUS : ACTIVE_STATUS,
  filters.gender?.length === 1 ? GENDER_PREFIX + filters.gender[0] : ANY_GENDER,
  ...ageKeysOf(filters),
  ...(filters.assignedToMemberIds ?? []),
];

/**
 * Applies a press on the pills to the filters. Only the difference that the press made counts: the filters may have
 * changed since the pills were rendered.
 */
export const pressPills = (drawn: PatientFilters, next: readonly string[]) => {
  const before = pillKeysOf(drawn);
  const added = next.filter((key) => !before.includes(key));
  const removed = before.filter((key) => !next.includes(key));
  const isTouched = (prefix: string) => [...added, ...removed].some((key) => key.startsWith(prefix));

  return (filters: PatientFilters): PatientFilters => {
    if (added.includes('clear')) return { clear: true };
    // Replays the press on the current filters: if `overdue` was drawn, `hasBalance` was pressed
    // and `today` has been set since, all three stay selected. Added keys come last, which the
    // choice of the period relies on.
    const selected = [...pillKeysOf(filters).filter((key) => !removed.includes(key)), ...added];
    const change: Change = { assignedToMemberIds: selected.filter(isMember) };
    for (const flag of FLAG_KEYS) change[flag] = selected.includes(flag);

    // At most one period stays, the last one: with `today` on, pressing `nextWeek` puts `nextWeek`
    // behind it, and the reversed search finds that first.
    const period = [...selected].reverse().find((key) => (PERIOD_KEYS as readonly string[]).includes(key));
    for (const key of PERIOD_KEYS) change[key] = key === period;

    if (isTouched(STATUS_PREFIX)) change.archived = added.includes(ARCHIVED_STATUS);
    // The pills show several genders as `gender.all`, so rebuilding the list without a press on a
    // gender pill would lose a choice made in the menu.
    if (isTouched(GENDER_PREFIX)) {
      // `gender.all` matches no gender and so yields an empty list.
      change.gender = PATIENT_GENDERS.filter((gender) => added.includes(GENDER_PREFIX + gender));
    }
    if (added.includes(ANY_AGE)) Object.assign(change, NO_AGE_FILTER);
    else if (isTouched(AGE_PREFIX)) {
      // `ageRange` stays untouched here, because a press on its pill asks for a dialog; see
      // `asksForAgeRange`.
      change.ageBands = bandsIn(selected);
      change.unsetDob = selected.includes(UNSET_AGE);
    }
    return changeFilters(filters, change);
  };
};

/** Whether the pill of the custom age range was pressed, which opens a dialog. */
export const asksForAgeRange = (filters: PatientFilters, next: readonly string[]) =>
  pillKeysOf(filters).includes(CUSTOM_AGE) !== next.includes(CUSTOM_AGE);

const toggle = <Item>(items: readonly Item[] | undefined, item: Item) =>
  items?.includes(item) ? items.filter((other) => other !== item) : [...(items ?? []), item];

/** The entries of the menu that are ticked. */
export const menuKeysOf = (filters: PatientFilters): string[] => [
  ...[...FLAG_KEYS, ...PERIOD_KEYS, 'archived' as const, 'clear' as const].filter((key) => filters[key]),
  ...(filters.gender?.map((gender) => GENDER_PREFIX + gender) ?? [ANY_GENDER]),
  ...ageKeysOf(filters),
  ...(filters.assignedToMemberIds ?? []).map((id) => MEMBER_PREFIX + id),
];

/** The filters after an entry of the menu was chosen. Unlike on the pills, several genders can be ticked there. */
export const applyMenuKey = (filters: PatientFilters, key: string): PatientFilters => {
  const change = (next: Change) => changeFilters(filters, next);
  if (key === 'clear') return { clear: true };
  if (key === ANY_AGE) return change(NO_AGE_FILTER);
  if (key === UNSET_AGE) return change({ unsetDob: !filters.unsetDob });
  if (key === ANY_GENDER) return change({ gender: undefined });

  const period = PERIOD_KEYS.find((candidate) => candidate === key);
  // The chosen period overrides its own `false` because it comes last, so choosing a ticked period
  // leaves all three off.
  if (period) return change({ today: false, thisWeek: false, nextWeek: false, [period]: !filters[period] });
  const flag = [...FLAG_KEYS, 'archived' as const].find((candidate) => candidate === key);
  if (flag) return change({ [flag]: !filters[flag] });
  const gender = PATIENT_GENDERS.find((candidate) => key === GENDER_PREFIX + candidate);
  if (gender) return change({ gender: toggle(filters.gender, gender) });
  const [band] = bandsIn([key]);
  if (band) return change({ ageBands: toggle(filters.ageBands, band) });
  if (key.startsWith(MEMBER_PREFIX)) {
    return change({ assignedToMemberIds: toggle(filters.assignedToMemberIds, key.slice(MEMBER_PREFIX.length)) });
  }
  // Keys without a case above, such as `age.custom`, change nothing.
  return filters;
};
