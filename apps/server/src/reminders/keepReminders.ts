import { HOUR_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { sendReminders } from './sendReminders.ts';

const LOOK_EVERY_MS = 30_000;
const LONGEST_REST_MS = HOUR_MS;

/** Tells patients of their appointments, looking twice a minute for what is due; returns what ends it. */
export const keepReminders = (services: Services): (() => void) => {
  const ending = new AbortController();
  let isLooking = false;
  let rest = 0;
  let restsUntil = 0;
  const look = async () => {
    if (isLooking || Date.now() < restsUntil) return;
    isLooking = true;
    try {
      await sendReminders(services, new Date(), ending.signal);
      rest = 0;
    } catch (error) {
      reportFailure('Reminding patients of their appointments', error);
      // A full disk stays full for a while.
      rest = Math.min(LONGEST_REST_MS, Math.max(LOOK_EVERY_MS, rest * 2));
      restsUntil = Date.now() + rest;
    }
    isLooking = false;
  };
  const looking = setInterval(look, LOOK_EVERY_MS).unref();
  return () => {
    ending.abort();
    clearInterval(looking);
  };
};
