/**
 * A list that was made anew, with as much as possible of the former one: `keep` gives for each item the former object if
 * it says the same. If nothing changed, it is the former list itself.
 */
export const keepSame = <Item>(
  next: readonly Item[],
  former: readonly Item[],
  keep: (item: Item, at: number) => Item,
): readonly Item[] => {
  const kept = next.map(keep);
  return kept.length === former.length && kept.every((item, at) => item === former[at]) ? former : kept;
};
