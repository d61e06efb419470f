const MAX_REMEMBERED = 20;

/**
 * Memoises a function that creates query builders. The same parameters give the same builder, and so the same cached
 * rows, also when React renders a suspended component from the start.
 *
 *     export const createBuildPatientQuery = rememberBuilders((patientId: string) => (db) => db.selectFrom(…));
 */
export const rememberBuilders = <Given extends readonly unknown[], Build extends object>(
  create: (...given: Given) => Build,
) => {
  const remembered = new Map<string, Build>();
  return (...given: Given): Build => {
    // A parameter that is undefined is the same as none.
    const key = JSON.stringify(given.slice(0, given.findLastIndex((value) => value !== undefined) + 1));
    const build = remembered.get(key) ?? create(...given);
    // Moved to the end, so that the first entry is the least recently used one.
    remembered.delete(key);
    remembered.set(key, build);
    const [oldest] = remembered.keys();
    if (remembered.size > MAX_REMEMBERED && oldest !== undefined) remembered.delete(oldest);
    return build;
  };
};
