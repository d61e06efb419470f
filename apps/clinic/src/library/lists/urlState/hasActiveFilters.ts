/** Whether any filter is set. An empty text and `false` count as set: they were chosen. */
export const hasActiveFilters = (values: Readonly<Record<string, unknown>>) =>
  Object.values(values).some((value) => value != null && !(Array.isArray(value) && value.length === 0));
