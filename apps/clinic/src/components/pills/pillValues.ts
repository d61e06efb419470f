export type PillValue = string | number | null;

export const keyOf = (value: PillValue) => (value === null ? '__null__' : String(value));

/** The accessible label of a pill. */
export const textOf = ({ textLabel, label }: { textLabel?: string; label: unknown }) =>
  textLabel ?? (typeof label === 'string' ? label : '');

/** The selected values without the pressed one, or with it at their end. */
export const toggle = (selected: readonly PillValue[], value: PillValue): PillValue[] =>
  selected.includes(value) ? selected.filter((other) => other !== value) : [...selected, value];

export const CLEAR_KEY = '__quick-action-pills-clear__';

type GroupItem = { value: PillValue; isDefault?: boolean };

/** The selected values after a press on an item of a group; undefined if the press changes nothing. */
export const chooseInGroup = (
  items: readonly GroupItem[],
  selected: readonly PillValue[],
  key: string,
  mode: 'single' | 'multi',
): PillValue[] | undefined => {
  const values = items.map((item) => item.value);
  const others = selected.filter((value) => !values.includes(value));
  const inGroup = selected.filter((value) => values.includes(value));
  if (key === CLEAR_KEY) return inGroup.length > 0 ? others : undefined;
  const item = items.find((candidate) => keyOf(candidate.value) === key);
  if (!item) return undefined;
  if (mode === 'multi') return [...others, ...toggle(inGroup, item.value)];
  return inGroup.includes(item.value) ? others : [...others, item.value];
};

/** Summarizes a closed group: its only active filter, or the number of several. */
export const summarizeGroup = <Item extends GroupItem>(items: readonly Item[], selected: readonly PillValue[]) => {
  const chosen = items.filter((item) => selected.includes(item.value));
  const filtering = chosen.filter((item) => !item.isDefault);
  const only = chosen.length === 1 && filtering.length === 1 ? chosen[0] : undefined;
  return { only, count: filtering.length };
};

/** The new value of a single choice, from the list of values that a multiple one would have. */
export const singleValueOf = (
  current: PillValue | undefined,
  reported: readonly PillValue[],
): PillValue | undefined => {
  const isUnchanged = reported.length === 1 && reported[0] === current;
  return isUnchanged ? undefined : reported.at(-1);
};
