import { MINUTE_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

/** So long after the first device has come back, most have said until when they reached the lost server. */
const HEARD_MS = 10 * MINUTE_MS;

/** Times since the epoch. */
type FormerServer = {
  restoredAt: number;
  /** Since when devices have told of it. */
  heardAt?: number;
  /** When one of them reached it last. */
  seenAt?: number;
};

/**
 * A server that was put back from a copy doesn't know what the lost one did after that. Nor does it know when that one
 * was lost: its devices tell. What fell due later is done now; what fell due before was done, and isn't done twice.
 */
export const formerServerOf = perStore(({ sqlite, replace }) => {
  const stored = sqlite.prepare<[], string>("select value from server_values where name = 'lost_server'").pluck().get();
  let lost: FormerServer | undefined = stored ? JSON.parse(stored) : undefined;
  const keep = (known: FormerServer) => {
    lost = known;
    replace('lost_server', JSON.stringify(known));
  };
  return {
    noteRestored: (): void => keep({ restoredAt: Date.now() }),
    /** Earlier builds of the application don't say when: until the end, then. */
    noteSeen: (at?: Date): void => {
      if (!lost) return;
      const { restoredAt, heardAt = Date.now(), seenAt = 0 } = lost;
      keep({ restoredAt, heardAt, seenAt: Math.max(seenAt, at?.getTime() ?? restoredAt) });
    },
    /** Whether the lost server may have done what fell due at that time. */
    mayHaveDone: (dueAt: number, now: Date): boolean => {
      if (!lost || dueAt > lost.restoredAt) return false;
      const { heardAt = Number.POSITIVE_INFINITY, seenAt = 0 } = lost;
      return now.getTime() < heardAt + HEARD_MS || dueAt <= seenAt;
    },
  };
});
