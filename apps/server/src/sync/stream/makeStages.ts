import { lastStageOf, STAGES_OF_A_PRIORITY } from '@quorvelane/domain/syncStages';
import { BAN, isUserScope } from '../../store/bucketsOf.ts';
import type { Bucket } from './checkpoints.ts';

/**
 * A device applies as many operations within half a second. With smaller stages it would write much of its database
 * again and again. Patients and pictures come in smaller ones all the same: people wait for them.
 */
const STAGE_OPERATIONS = 16_000;
const AWAITED_OPERATIONS: Readonly<Record<number, number>> = { 1: 8000, 4: 8000 };

const BYTES_OF_AN_OPERATION = 1000;

/** The work that operations make for a device: a row with a picture in it counts as several. */
export const loadOf = ({ operations, bytes }: Pick<Bucket, 'operations' | 'bytes'>): number =>
  Math.max(operations, bytes / BYTES_OF_AN_OPERATION);

/** The stage of the user's own rows, with all that they may do: it never has to wait for anything of a clinic. */
export const OWN_STAGE = lastStageOf(1) - STAGES_OF_A_PRIORITY + 1;

/** The priority that a device applies at once, even before the stream has brought back all of its own saves. */
export const SHOWN_AT_ONCE = 0;

/**
 * Cuts a long download into stages, each of which a device shows as soon as it has it. The device can save nothing
 * while it applies a stage: all of a large clinic at once would take it half a minute and more. `syncLines`
 * tells it when to show one.
 *
 * Call the result with the buckets of each checkpoint of one stream. A bucket keeps its stage, since the device
 * hears of it again only when it has changed.
 */
export const makeStages = () => {
  const stages = new Map<string, number>();

  return (buckets: readonly Bucket[]): Bucket[] => {
    const isFirst = stages.size === 0;
    const isForBanned = buckets.every(({ audience }) => audience === BAN);
    for (const { name, scope, priority } of buckets) {
      // The device of a banned user can't send what it has saved, and would otherwise wait for that first.
      if (isForBanned) stages.set(name, SHOWN_AT_ONCE);
      else if (priority === 1 && isUserScope(scope)) stages.set(name, OWN_STAGE);
    }
    for (const priority of new Set(buckets.map((bucket) => bucket.priority))) {
      // The newest rows are wanted first, so stages are filled from the end, with the oldest. Rows of the first
      // priority that have no year count as the newest: without them, nothing opens.
      const yearOf = ({ year }: Bucket) => year ?? (priority === 1 ? Number.MAX_SAFE_INTEGER : 0);
      const fresh = buckets
        .filter((bucket) => bucket.priority === priority && !stages.has(bucket.name))
        .sort((a, b) => yearOf(a) - yearOf(b));
      const total = fresh.reduce((sum, bucket) => sum + loadOf(bucket), 0);
      // A priority has a fixed number of stages, so those of a very large clinic are longer. Twice the average is
      // enough, since any two neighbouring stages hold more than the limit of one.
      const usual = AWAITED_OPERATIONS[priority] ?? STAGE_OPERATIONS;
      const limit = Math.max(usual, (2 * total) / (STAGES_OF_A_PRIORITY - 2));
      let stage = lastStageOf(priority);
      let load = 0;
      for (const bucket of fresh) {
        if (load > 0 && load + loadOf(bucket) > limit) {
          load = 0;
          // After the first checkpoint, the device may have been shown the earlier stages already.
          if (isFirst) stage -= 1;
        }
        load += loadOf(bucket);
        stages.set(bucket.name, stage);
      }
    }
    return buckets.map((bucket) => ({ ...bucket, priority: stages.get(bucket.name) ?? bucket.priority }));
  };
};
