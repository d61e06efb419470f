/** The document to show in place of a deleted one: the next one, or else the one before; null when none is left. */
export const successorOf = (gone: string, before: readonly string[], left: readonly string[]): string | null => {
  const place = before.indexOf(gone);
  const others = [...before.slice(place + 1), ...before.slice(0, Math.max(0, place)).reverse()];
  return others.find((id) => left.includes(id)) ?? null;
};
