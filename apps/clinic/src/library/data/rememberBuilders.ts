const MAX_REMEMBERED = 20;

/**
 * Gives the same builder for the same parameters. Whoever asks again, as React does when it begins a waiting screen
 * anew, gets the rows without the query being put together once more.
 *
 *     export const createBuildPatientQuery = rememberBuilders((patientId: string) => (db) => db.selectFrom(…));
 */
export const rememberBuilders = <Given extends readonly unknown[], Build extends object>(
  create: (...given: Given) => Build,
) => {
  const remembered = new Map<string, Build>();
  return (...given: Given): Build => {
    const key = JSON.stringify(given);
    const build = remembered.get(key) ?? create(...given);
    // The latest comes last: the first is the one that nobody has asked for the longest.
    remembered.delete(key);
    remembered.set(key, build);
    const [oldest] = remembered.keys();
    if (remembered.size > MAX_REMEMBERED && oldest !== undefined) remembered.delete(oldest);
    return build;
  };
};
