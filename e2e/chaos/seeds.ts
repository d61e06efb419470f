import { randomInt } from 'node:crypto';

/** CHAOS_SEED repeats one day, CHAOS_ROUNDS lives through so many new ones; without them, the same few each time. */
export const chooseSeeds = (usual: readonly number[]): readonly number[] => {
  const { CHAOS_SEED, CHAOS_ROUNDS } = process.env;
  if (CHAOS_SEED) return [Number(CHAOS_SEED)];
  return CHAOS_ROUNDS ? Array.from({ length: Number(CHAOS_ROUNDS) }, () => randomInt(1_000_000_000)) : usual;
};
