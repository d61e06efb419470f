import { setTimeout } from 'node:timers/promises';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { makePace } from './makePace.ts';

/** The application gives a request up after 15 seconds. */
const LONGEST_WAIT_MS = 10_000;
const LONGEST_FIRST_WAIT_MS = 5000;

const REMEMBERED_MS = 10 * MINUTE_MS;
const MOST_REMEMBERED = 50_000;

/**
 * Lets people in who can't be told apart, since thousands may share a network with somebody who asks for hundreds.
 * `atOnce` of a network get in at once, the others one every `everyMs`, and wait for their turn. When too many wait, the
 * next ones are sent back for some seconds. Whoever then comes back goes before those who ask for the first time: people
 * try again, while whoever goes through a list of addresses has no use for an old one.
 */
export const makeLine = (atOnce: number, everyMs: number) => {
  const pace = makePace(atOnce, everyMs);
  /** Who was sent back, and until when. */
  const sentBack = new Map<string, number>();

  const remember = (who: string, until: number) => {
    sentBack.set(who, until);
    for (const [oldest, time] of sentBack) {
      if (sentBack.size <= MOST_REMEMBERED && time > Date.now() - REMEMBERED_MS) return;
      sentBack.delete(oldest);
    }
  };

  /** Resolves with 0 when it is the person's turn, or at once with the seconds after which they may come back. */
  return async (network: string, person: string): Promise<number> => {
    const who = `${network} ${person}`;
    const wait = pace.waitOf(network);
    const until = sentBack.get(who);
    const isBack = until !== undefined && until <= Date.now();
    if (wait > (isBack ? LONGEST_WAIT_MS : LONGEST_FIRST_WAIT_MS)) {
      // Then there is room for who comes back, but none yet for others.
      const seconds = Math.max(1, Math.ceil((wait - LONGEST_WAIT_MS) / 1000));
      if (until === undefined) remember(who, Date.now() + seconds * 1000);
      return seconds;
    }
    sentBack.delete(who);
    pace.count(network);
    if (wait) await setTimeout(wait, undefined, { ref: false });
    return 0;
  };
};
