/**
 * Makes a cache in memory that belongs to a user's open database, and is dropped with it: the process outlives a
 * sign-out.
 *
 *     const notesOf = ofSystem(() => new Map<string, string>());
 *     const notes = notesOf(useSystem());
 */
export const ofSystem = <Kept, System extends object = object>(create: (system: System) => Kept) => {
  const bySystem = new WeakMap<System, Kept>();
  return (system: System): Kept => {
    const kept = bySystem.get(system) ?? create(system);
    bySystem.set(system, kept);
    return kept;
  };
};
