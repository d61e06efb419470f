/**
 * What is kept in memory for the user whose database is open, and is gone with it: the process outlives a sign-out.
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
