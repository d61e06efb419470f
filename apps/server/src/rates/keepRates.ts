import { MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { addMissingAmounts } from '../sync/otherCurrencyAmounts.ts';
import { readRates } from './readRates.ts';
import { renewRates } from './renewRates.ts';
import { saveRates } from './saveRates.ts';

const LOOK_EVERY_MS = 10 * MINUTE_MS;

/**
 * Renews the exchange rates now and whenever a day has begun; returns what ends it. Where clinics work, there are true
 * rates or none: without new ones the last ones stay, and the application tells their age.
 */
export const keepRates = (services: Services): (() => Promise<void>) => {
  const { publicly } = services;
  const source = publicly?.ratesUrl;
  if (publicly && !source) return async () => {};
  // Somebody may correct it during the day.
  const isFile = source?.startsWith('file:');
  let renewed = '';
  let reported = '';
  const ending = new AbortController();
  let converting: Promise<void> | undefined;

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
      if (ending.signal.aborted) return;
      saveRates(services, units, now);
      if (fault) report(fault);
      converting = addMissingAmounts(services.store, services.rows, ending.signal);
      await converting;
    } catch (error) {
      if (ending.signal.aborted) return;
      renewed = '';
      report((error as Error).message);
    }
  };
  void renew();
  const looking = setInterval(renew, LOOK_EVERY_MS).unref();
  return async () => {
    ending.abort();
    clearInterval(looking);
    await converting?.catch(() => {});
  };
};
