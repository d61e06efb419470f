import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { scoreDue } from './scoreAccounts.ts';

const LOOK_EVERY_MS = 30_000;

/** Scores new accounts when their time has come, also what came due while the server was off; returns what ends it. */
export const keepScores = (services: Services): (() => void) => {
  const ending = new AbortController();
  let isLooking = false;
  const look = async () => {
    if (isLooking) return;
    isLooking = true;
    try {
      await scoreDue(services, new Date(), ending.signal);
    } catch (error) {
      reportFailure('Looking for new accounts', error);
    }
    isLooking = false;
  };
  void look();
  const looking = setInterval(look, LOOK_EVERY_MS).unref();
  return () => {
    ending.abort();
    clearInterval(looking);
  };
};
