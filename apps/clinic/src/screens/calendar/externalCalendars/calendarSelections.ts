/** The value of a selection that shows no calendars of its kind. */
export const CALENDARS_NONE = 'none';

/** A selection of external calendars in the address: the keys of the shown ones. Empty means all. */
type CalendarSelection = readonly string[] | null | undefined;

export const toggleInList = (list: readonly string[], value: string): string[] =>
  list.includes(value) ? list.filter((item) => item !== value) : [...list, value];

/** The keys that are shown, or null for all. */
export const selectionToScopeList = (selection: CalendarSelection): string[] | null => {
  if (!selection?.length) return null;
  return selection.includes(CALENDARS_NONE) ? [] : [...selection];
};

export const hiddenFromSelection = (selection: CalendarSelection, allIds: readonly string[]): string[] => {
  const shown = selectionToScopeList(selection);
  return shown ? allIds.filter((id) => !shown.includes(id)) : [];
};

export const selectionFromHidden = (hiddenIds: readonly string[], allIds: readonly string[]): string[] => {
  const shown = allIds.filter((id) => !hiddenIds.includes(id));
  if (shown.length === allIds.length) return [];
  return shown.length ? shown : [CALENDARS_NONE];
};
