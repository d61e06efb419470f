import { MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { renewRates } from './renewRates.ts';

const LOOK_EVERY_MS = 10 * MINUTE_MS;

/** Renews the exchange rates now and whenever a day has begun; returns what ends it. */
export const keepRates = (services: Services): (() => void) => {
  let renewed = '';
  const renew = () => {
    const now = new Date();
    const today = now.toISOString().slice(0, 10);
    if (today === renewed) return;
    try {
      renewRates(services, now);
      renewed = today;
    } catch (error) {
      reportFailure('Renewing the exchange rates', error);
    }
  };
  renew();
  const looking = setInterval(renew, LOOK_EVERY_MS).unref();
  return () => clearInterval(looking);
};
