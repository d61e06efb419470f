/*
 * Learns for each currency which price is unusually high, by walking the clinics in the order of
 * their ids and collecting the amounts of their treatments. `read` drives the walk: `sampleClinic`
 * yields one page of amounts after another and rests before each. The limits are kept per store
 * and handed out again until a day has passed.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { rest } from '../jobs/inSteps.ts';
import { perStore } from '../store/perStore.ts';
import { type Amount, sampleOf } from './sampleOf.ts';

/**
 * Clinics have random ids, so the first ones are a fair sample; of each only so many treatments: none decides alone.
 */
const SAMPLED = 20_000;
const SAMPLED_OF_CLINIC = 5000;
const PATIENTS_AT_ONCE = 100;
const AMOUNTS_AT_ONCE = 400;
const FEWEST = 2000;
const SHARE = 0.999;
const KNOWN_FOR_MS = DAY_MS;

/** In each currency the price below which 999 of 1,000 treatments on the platform lie, looked up once a day. */
export const commonAmountsOf = perStore((store) => {
  const clinicAfter = store.sqlite
    .prepare<[string], string>('select id from organizations where id > ? order by id limit 1')
    .pluck();
  const { patients, amounts: amountsOf } = sampleOf(store);

  async function* sampleClinic(clinic: string, signal: AbortSignal): AsyncGenerator<Amount[], void, void> {
    const ids = patients(clinic, SAMPLED_OF_CLINIC);
    let count = 0;
    // The cap is looked at between pages, so the last page may carry a clinic beyond 5,000.
    for (let start = 0; start < ids.length && count < SAMPLED_OF_CLINIC; start += PATIENTS_AT_ONCE) {
      await rest(signal);
      const amounts = amountsOf(ids.slice(start, start + PATIENTS_AT_ONCE), AMOUNTS_AT_ONCE);
      count += amounts.length;
      yield amounts;
    }
  }

  let limits = new Map<string, number>();
  // Minus infinity is older than any day, so the first call reads.
  let readAt = Number.NEGATIVE_INFINITY;
  return {
    read: async (now: Date, signal: AbortSignal): Promise<ReadonlyMap<string, number>> => {
      if (now.getTime() - readAt < KNOWN_FOR_MS) return limits;
      const amounts = new Map<string, number[]>();
      let count = 0;
      for (let clinic = clinicAfter.get(''); clinic && count < SAMPLED; clinic = clinicAfter.get(clinic)) {
        for await (const page of sampleClinic(clinic, signal)) {
          count += page.length;
          for (const { amount, currency } of page) {
            const known = amounts.get(currency);
            if (known) known.push(amount);
            else amounts.set(currency, [amount]);
          }
        }
      }
      limits = new Map(
        [...amounts].flatMap(([currency, list]) => {
          // With 2,000 amounts the index is 1,998, the second highest. A currency with fewer is
          // missing from the map.
          const limit = list.sort((a, b) => a - b)[Math.floor(list.length * SHARE)];
          return list.length < FEWEST || limit === undefined ? [] : [[currency, limit]];
        }),
      );
      // Set only after the whole walk: one that throws midway leaves the earlier limits and their
      // time, and the next call starts over.
      readAt = now.getTime();
      return limits;
    },
  };
});
