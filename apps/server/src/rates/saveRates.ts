import type { Services } from '../services.ts';
import { dayOf, daysApart, type RateRows, rateRow, replaceRates, sharedRates } from './rateRows.ts';
import type { UnitsPerDollar } from './readRates.ts';
import { STATED_PAIRS } from './statedRates.ts';

/** What is stated for a pair already. Days may be missing, so the first one that is there stands for those after it. */
const keptRates = (services: Pick<Services, 'store' | 'rows'>, today: number): RateRows => {
  const places = new Set<string>();
  const known = sharedRates(services).sort((a, b) => ((a.timestamp ?? '') < (b.timestamp ?? '') ? -1 : 1));
  const kept = known.filter(({ one_of_currency, equals_x_of_currency, timestamp }) => {
    const day = dayOf(new Date(timestamp ?? 0));
    const step = daysApart(day, today);
    const place = [one_of_currency, equals_x_of_currency, step, Math.floor(day / step)].join();
    return !places.has(place) && places.add(place);
  });
  return new Map(kept.map((row) => [row.id, row]));
};

/** Makes these the rates of the day for all clinics. Those of other days stay, the older the fewer. */
export const saveRates = (services: Pick<Services, 'store' | 'rows'>, units: UnitsPerDollar, now: Date): void => {
  const today = dayOf(now);
  const fresh = STATED_PAIRS.flatMap((pair) => {
    const [one, other] = pair.map((currency) => units.get(currency));
    if (!one || !other) return [];
    const rate = Number((other / one).toPrecision(6));
    return [rateRow(pair, today, { buy_rate: rate, sell_rate: rate, source: null })];
  });
  replaceRates(services, new Map([...keptRates(services, today), ...fresh]));
};
