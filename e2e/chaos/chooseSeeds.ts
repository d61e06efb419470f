import { randomInt } from 'node:crypto';

/** CHAOS_SEED repeats one run, CHAOS_ROUNDS asks for so many random ones; without them, it is the usual few. */
export const chooseSeeds = (usual: readonly number[]): readonly number[] => {
  const { CHAOS_SEED, CHAOS_ROUNDS } = process.env;
  if (CHAOS_SEED) return [Number(CHAOS_SEED)];
  return CHAOS_ROUNDS ? Array.from({ length: Number(CHAOS_ROUNDS) }, () => randomInt(1_000_000_000)) : usual;
};
