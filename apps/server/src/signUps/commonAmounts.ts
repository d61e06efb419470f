import { DAY_MS } from '@quorvelane/domain/durations';
import { rest } from '../jobs/inSteps.ts';
import { perStore } from '../store/perStore.ts';

/** Ids are random, so the first ones are a fair sample. */
const SAMPLED = 20_000;
const AT_ONCE = 400;
const FEWEST = 2000;
const SHARE = 0.999;
const KNOWN_FOR_MS = DAY_MS;

type Price = { id: string; amount: number; currency: string };

/** In each currency the price below which 999 of 1,000 treatments on the platform lie, looked up once a day. */
export const commonAmountsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string, number], Price>(
    'select id, amount, currency from treatments where id > ? order by id limit ?',
  );
  let limits = new Map<string, number>();
  let readAt = Number.NEGATIVE_INFINITY;
  return {
    read: async (now: Date, signal: AbortSignal): Promise<ReadonlyMap<string, number>> => {
      if (now.getTime() - readAt < KNOWN_FOR_MS) return limits;
      const amounts = new Map<string, number[]>();
      let page: Price[] = [];
      for (let count = 0; count < SAMPLED; count += AT_ONCE) {
        page = select.all(page.at(-1)?.id ?? '', AT_ONCE);
        for (const { amount, currency } of page) {
          if (!(amount > 0)) continue;
          const known = amounts.get(currency);
          if (known) known.push(amount);
          else amounts.set(currency, [amount]);
        }
        if (page.length < AT_ONCE) break;
        await rest(signal);
      }
      limits = new Map(
        [...amounts].flatMap(([currency, list]) => {
          const limit = list.sort((a, b) => a - b)[Math.floor(list.length * SHARE)];
          return list.length < FEWEST || limit === undefined ? [] : [[currency, limit]];
        }),
      );
      readAt = now.getTime();
      return limits;
    },
  };
});
