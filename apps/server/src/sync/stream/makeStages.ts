import { lastStageOf, STAGES_OF_A_PRIORITY } from '@quorvelane/domain/syncStages';
import type { Bucket } from './checkpoints.ts';

/** Smaller stages would hold a save up for less long, but a device writes much of its database anew for each. */
const STAGE_OPERATIONS = 100_000;

/**
 * Cuts a long download into stages, each of which a device shows as soon as it has it. The device can save nothing
 * while it puts a stage in its place: all of a large clinic at once would take it half a minute and more.
 *
 * Call the result with the buckets of each checkpoint of one stream. A bucket keeps its stage, since the device
 * hears of it again only when it has changed.
 */
export const makeStages = () => {
  const stages = new Map<string, number>();

  return (buckets: readonly Bucket[]): Bucket[] => {
    const isFirst = stages.size === 0;
    for (const priority of new Set(buckets.map((bucket) => bucket.priority))) {
      const last = lastStageOf(priority);
      let stage = last;
      let operations = 0;
      // What is newest is wanted first: stages are filled from the end, with the oldest.
      const fresh = buckets
        .filter((bucket) => bucket.priority === priority && !stages.has(bucket.name))
        .sort((a, b) => (a.year ?? 0) - (b.year ?? 0));
      for (const bucket of fresh) {
        if (operations > 0 && operations + bucket.operations > STAGE_OPERATIONS) {
          operations = 0;
          // Later on, the stages before may have been shown already.
          if (isFirst) stage = Math.max(stage - 1, last - STAGES_OF_A_PRIORITY + 1);
        }
        operations += bucket.operations;
        stages.set(bucket.name, stage);
      }
    }
    return buckets.map((bucket) => ({ ...bucket, priority: stages.get(bucket.name) ?? bucket.priority }));
  };
};
