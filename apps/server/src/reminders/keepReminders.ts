import { HOUR_MS } from '@quorvelane/domain/durations';
import { remedyOf, reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { appointmentChanges } from './appointmentChanges.ts';
import { LONGEST_PAUSE_MS } from './makeCourier.ts';
import { sendReminders } from './sendReminders.ts';

const LOOK_EVERY_MS = 30_000;

/** Whether patients are told of their appointments at all. */
export const canRemind = ({ carriers }: Pick<Services, 'carriers'>): boolean => !carriers || Boolean(carriers.gateway);

/**
 * Tells patients of their appointments, looking twice a minute for what is due; returns what ends it, and resolves once
 * the last message is logged.
 */
export const keepReminders = (services: Services): (() => Promise<void>) => {
  const ending = new AbortController();
  let looking: Promise<void> | undefined;
  let rest = 0;
  let restsUntil = 0;
  const look = async () => {
    try {
      // With a gateway some weeks later, nobody shall hear of changes from before it.
      if (!canRemind(services)) return appointmentChanges(services.store).removeAll();
      await sendReminders(services, new Date(), ending.signal);
      rest = 0;
    } catch (error) {
      reportFailure('Reminding patients of their appointments', error);
      // A full disk stays full until somebody sees to it. A gateway comes back by itself, and patients wait for news.
      const longestRest = remedyOf(error) ? HOUR_MS : LONGEST_PAUSE_MS;
      rest = Math.min(longestRest, Math.max(LOOK_EVERY_MS, rest * 2));
      restsUntil = Date.now() + rest;
    }
  };
  const lookAgain = () => {
    if (Date.now() < restsUntil) return;
    looking ??= look().finally(() => {
      looking = undefined;
    });
  };
  const timer = setInterval(lookAgain, LOOK_EVERY_MS).unref();
  return async () => {
    ending.abort();
    clearInterval(timer);
    await looking;
  };
};
