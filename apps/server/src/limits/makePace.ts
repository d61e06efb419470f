import { HOUR_MS } from '@quorvelane/domain/durations';
import { makeReport } from './makeReport.ts';

type Use = { tries: number; at: number };

/**
 * A limit that never closes for long: each key has `atOnce` tries, and gets one back every `everyMs`. A whole hour
 * without tries could hit the wrong person, and tries that come back all at once would help a guesser.
 *
 * `isKeyTold`: the report names the key, which must be a network, and no account or contact.
 */
export const makePace = (name: string, atOnce: number, everyMs: number, { isKeyTold = false } = {}) => {
  const report = makeReport(name);
  const uses = new Map<string, Use>();

  // A clock that was set back must not keep anybody waiting.
  const left = ({ tries, at }: Use, now: number) => Math.max(0, tries - Math.max(0, now - at) / everyMs);

  /** The tries that the key hasn't got back yet. */
  const usedBy = (key: string): number => {
    const use = uses.get(key);
    if (!use) return 0;
    const now = Date.now();
    use.tries = left(use, now);
    use.at = now;
    return use.tries;
  };

  const set = (key: string, tries: number) => {
    const now = Date.now();
    uses.delete(key);
    uses.set(key, { tries, at: now });
    // Those that were used last stand at the end. Whoever fills this with made-up keys must not make each try slow.
    for (const [oldest, use] of uses) {
      if (left(use, now) > 0) return;
      uses.delete(oldest);
    }
  };

  /** Milliseconds until the key has a try left. */
  const waitOf = (key: string): number => Math.max(0, Math.round((usedBy(key) - atOnce + 1) * everyMs));

  /** Counts a try, or as many as it weighs, also one that is yet to wait for its turn. */
  const count = (key: string, weight = 1): void => set(key, usedBy(key) + weight);

  /** The seconds to wait for whoever is refused. */
  const refusal = (key: string): number => {
    const wait = waitOf(key);
    if (wait) {
      const whose = isKeyTold ? ` for ${key}` : '';
      report(`Used up${whose}: ${atOnce} at once, and only ${Math.round(HOUR_MS / everyMs)} more an hour.`);
    }
    return Math.ceil(wait / 1000);
  };

  return {
    waitOf,
    refusal,
    count,
    /** Counts a try, or gives the seconds to wait when there are none left. */
    take: (key: string, weight = 1): number => {
      const wait = refusal(key);
      if (!wait) count(key, weight);
      return wait;
    },
    /** Takes back a try that turned out to be no guess. */
    giveBack: (key: string, weight = 1): void => set(key, Math.max(0, usedBy(key) - weight)),
    forget: (key: string): void => void uses.delete(key),
  };
};
