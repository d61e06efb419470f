import { MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { readRates } from './readRates.ts';
import { renewRates } from './renewRates.ts';
import { saveRates } from './saveRates.ts';

const LOOK_EVERY_MS = 10 * MINUTE_MS;

/**
 * Renews the exchange rates now and whenever a day has begun; returns what ends it. Where clinics work, there are true
 * rates or none: without new ones the last ones stay, and the application tells their age.
 */
export const keepRates = (services: Services): (() => void) => {
  const { publicly } = services;
  const source = publicly?.ratesUrl;
  if (publicly && !source) return () => {};
  // Somebody may correct it during the day.
  const isFile = source?.startsWith('file:');
  let renewed = '';
  let reported = '';
  let hasEnded = false;

  const renew = async () => {
    const now = new Date();
    const today = now.toISOString().slice(0, 10);
    const report = (fault: string) => {
      if (reported !== today + fault) reportFailure('Renewing the exchange rates', fault);
      reported = today + fault;
    };
    if (today === renewed) return;
    if (!isFile) renewed = today;
    try {
      if (!source) return renewRates(services, now);
      const { units, fault } = await readRates(source);
      if (hasEnded) return;
      saveRates(services, units, now);
      if (fault) report(fault);
    } catch (error) {
      renewed = '';
      report((error as Error).message);
    }
  };
  void renew();
  const looking = setInterval(renew, LOOK_EVERY_MS).unref();
  return () => {
    hasEnded = true;
    clearInterval(looking);
  };
};
