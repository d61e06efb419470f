/** What comes in place of a document that is gone: the next one, or at the end the one before; null when none is left. */
export const successorOf = (gone: string, before: readonly string[], left: readonly string[]): string | null => {
  const place = before.indexOf(gone);
  const others = [...before.slice(place + 1), ...before.slice(0, Math.max(0, place)).reverse()];
  return others.find((id) => left.includes(id)) ?? null;
};
