import { MINUTE_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

/** So long after the first device has come back, most have said until when they reached the former server. */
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
 * A server that was restored from a copy doesn't know what the former one did after that. Nor does it know when that one
 * ended: its devices tell. What fell due later is done now; what fell due before was done, and isn't done twice.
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
    /** For a device that knew the former server, and says when it was connected last. */
    noteSeen: (at: Date): void => {
      // That was this server: the device has told of the former one before.
      if (!lost || at.getTime() > lost.restoredAt) return;
      const { restoredAt, heardAt = Date.now(), seenAt = 0 } = lost;
      keep({ restoredAt, heardAt, seenAt: Math.max(seenAt, at.getTime()) });
    },
    /** For one that doesn't say when, as with earlier builds: until the end, then. */
    noteSeenToEnd: (): void => {
      if (lost) keep({ heardAt: Date.now(), ...lost, seenAt: lost.restoredAt });
    },
    /** Whether the former server may have done what fell due at that time. */
    mayHaveDone: (dueAt: number, now: Date): boolean => {
      if (!lost || dueAt > lost.restoredAt) return false;
      const { heardAt = Number.POSITIVE_INFINITY, seenAt = 0 } = lost;
      return now.getTime() < heardAt + HEARD_MS || dueAt <= seenAt;
    },
  };
});
