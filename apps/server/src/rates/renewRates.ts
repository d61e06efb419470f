import type { Services } from '../services.ts';
import { dayOf, daysApart, type RateRows, rateRow, replaceRates } from './rateRows.ts';
import { rateOn, STATED_PAIRS } from './statedRates.ts';

const HISTORY_DAYS = 6 * 365;
const SELLING = 1.01;

const ratesFor = (today: number): RateRows => {
  const days = Array.from({ length: HISTORY_DAYS }, (_, age) => today - age);
  return new Map(
    days
      .filter((day) => day % daysApart(day, today) === 0)
      .flatMap((day) =>
        STATED_PAIRS.map((pair) => {
          const buy_rate = rateOn(pair, day);
          const sell_rate = Number((buy_rate * SELLING).toPrecision(6));
          return rateRow(pair, day, {
            buy_rate,
            sell_rate,
            source: pair[1] === 'SYP_adjusted2026' ? 'sp_today' : 'exchangerate_api',
          });
        }),
      ),
  );
};

/** Brings the demonstration's made-up rates to a day, however long the server was off before it. */
export const renewRates = (services: Pick<Services, 'store' | 'rows'>, now: Date): void =>
  replaceRates(services, ratesFor(dayOf(now)));
