/** One value as two people found it, and as each of them has left it. */
export type Versions<Value> = { before: Value; mine: Value; theirs: Value };

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

type Entries<Entry> = {
  /** What makes an entry the same in all versions, even if it was changed. */
  keyOf: (entry: Entry) => unknown;
  mergeEntries: (versions: { before: Entry | undefined; mine: Entry; theirs: Entry }) => Entry;
};

/**
 * Merges two changes of one list, so that nobody's new entries vanish. An entry that one of them has removed is gone,
 * unless the other has changed it.
 */
export const mergeLists = <Entry>(
  { before, mine, theirs }: Versions<readonly Entry[]>,
  { keyOf, mergeEntries }: Entries<Entry>,
): Entry[] => {
  const keysOf = (list: readonly Entry[]) => list.map(keyOf);
  const [known, own, others] = [keysOf(before), keysOf(mine), keysOf(theirs)];
  const kept = own.filter((key) => known.includes(key));
  const isMoved = !isSame(
    kept,
    known.filter((key) => kept.includes(key)),
  );
  const [keys, added] = isMoved ? [own, others] : [others, own];
  for (const [place, key] of added.entries()) {
    if (keys.includes(key)) continue;
    let next = keys.indexOf(added[place - 1]) + 1;
    // What both have added at the same place stays together.
    while (next < keys.length && !known.includes(keys[next]) && !added.includes(keys[next])) next += 1;
    keys.splice(next, 0, key);
  }
  const entryIn = (list: readonly Entry[], key: unknown) => list.find((entry) => keyOf(entry) === key);
  return keys.flatMap((key) => {
    const [was, my, their] = [entryIn(before, key), entryIn(mine, key), entryIn(theirs, key)];
    if (my !== undefined && their !== undefined) return [mergeEntries({ before: was, mine: my, theirs: their })];
    const left = my ?? their;
    return left === undefined || (was !== undefined && isSame(left, was)) ? [] : [left];
  });
};

/** Merges two changes of a list of texts, such as phone numbers. */
export const mergeTexts = (versions: Versions<readonly string[]>): string[] =>
  mergeLists(versions, { keyOf: (text) => text, mergeEntries: ({ mine }) => mine });
