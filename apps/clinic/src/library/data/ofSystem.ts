/**
 * A cache in memory for the user whose database is open. It is dropped with the database, since the process outlives a
 * sign-out.
 *
 *     const notesOf = ofSystem(() => new Map<string, string>());
 *     const notes = notesOf(useSystem());
 */
export const ofSystem = <Kept>(create: () => Kept) => {
  const bySystem = new WeakMap<object, Kept>();
  return (system: object): Kept => {
    const kept = bySystem.get(system) ?? create();
    bySystem.set(system, kept);
    return kept;
  };
};
