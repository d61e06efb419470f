/** All ids from one to another, in the list's order, whichever of them comes first. */
export const rangeBetween = (ids: readonly string[], from: string, to: string): string[] => {
  const start = ids.indexOf(from);
  const end = ids.indexOf(to);
  if (end < 0) return [];
  return start < 0 ? [to] : ids.slice(Math.min(start, end), Math.max(start, end) + 1);
};
