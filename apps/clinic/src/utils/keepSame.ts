/**
 * Keeps the identity of unchanged items in a new list: `keep` returns the former object of an item if both are equal.
 * If nothing has changed, the former list itself is returned.
 */
export const keepSame = <Item>(
  next: readonly Item[],
  former: readonly Item[],
  keep: (item: Item, at: number) => Item,
): readonly Item[] => {
  const kept = next.map(keep);
  return kept.length === former.length && kept.every((item, at) => item === former[at]) ? former : kept;
};
