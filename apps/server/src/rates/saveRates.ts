import { BEFORE_FIRST_RATE } from '@quorvelane/domain/currencies';
import type { Services } from '../services.ts';
import { dayOf, daysApart, type RateRows, rateRow, replaceRates, sharedRates } from './rateRows.ts';
import type { UnitsPerDollar } from './readRates.ts';
import { type Pair, STATED_PAIRS } from './statedRates.ts';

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

const OPEN_START = dayOf(BEFORE_FIRST_RATE);

/** The first rate of each pair, for all days before it. */
const earlierRates = (rates: RateRows): RateRows => {
  const dated = [...rates.values()].filter(({ timestamp }) => dayOf(new Date(timestamp ?? 0)) > OPEN_START);
  const newestFirst = dated.sort((a, b) => ((a.timestamp ?? '') < (b.timestamp ?? '') ? 1 : -1));
  return new Map(
    newestFirst.map((first) => rateRow([first.one_of_currency, first.equals_x_of_currency] as Pair, OPEN_START, first)),
  );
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
  const rates: RateRows = new Map([...keptRates(services, today), ...fresh]);
  replaceRates(services, new Map([...rates, ...earlierRates(rates)]));
};
