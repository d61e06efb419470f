const ROUNDS = 5;

/**
 * The shortest time that each work takes, for a comparison: whatever else the machine does slows them all, so that no
 * number of milliseconds would hold on every machine.
 */
export const shortestTimes = async <Name extends string>(
  works: Readonly<Record<Name, () => unknown>>,
): Promise<Record<Name, number>> => {
  const names = Object.keys(works) as Name[];
  const times = Object.fromEntries(names.map((name) => [name, Number.POSITIVE_INFINITY])) as Record<Name, number>;
  for (let round = 0; round < ROUNDS; round++) {
    for (const name of names) {
      const start = performance.now();
      await works[name]();
      times[name] = Math.min(times[name], performance.now() - start);
    }
  }
  return times;
};
