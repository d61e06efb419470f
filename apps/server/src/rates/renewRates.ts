import { DAY_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { rateOn, STATED_PAIRS } from './statedRates.ts';

const HISTORY_DAYS = 6 * 365;
const SELLING = 1.01;

/**
 * Every device holds this table: the older the days, the fewer of them stay. Whoever enters a payment of the last half
 * year still finds a rate that does not count as old.
 */
const stays = (day: number, today: number): boolean => {
  const age = today - day;
  return day % (age < 8 ? 1 : age < 184 ? 8 : 64) === 0;
};

const ratesFor = (today: number): Map<string, Partial<StoredRow<'currency_rates'>>> => {
  const days = Array.from({ length: HISTORY_DAYS }, (_, age) => today - age).filter((day) => stays(day, today));
  return new Map(
    days.flatMap((day) => {
      const timestamp = new Date(day * DAY_MS).toISOString();
      return STATED_PAIRS.map((pair) => {
        const [one_of_currency, equals_x_of_currency] = pair;
        const buy_rate = rateOn(pair, day);
        const row = {
          one_of_currency,
          equals_x_of_currency,
          buy_rate,
          sell_rate: Number((buy_rate * SELLING).toPrecision(6)),
          source: equals_x_of_currency === 'SYP_adjusted2026' ? ('sp_today' as const) : ('exchangerate_api' as const),
          timestamp,
          created_at: timestamp,
          updated_at: timestamp,
        };
        return [stableId('rate', ...pair, timestamp), row] as const;
      });
    }),
  );
};

/** Brings the rates that all clinics share to a day, however long the server was off before it. */
export const renewRates = (services: Pick<Services, 'store' | 'rows'>, now: Date): void => {
  const wanted = ratesFor(Math.floor(now.getTime() / DAY_MS));
  const known = new Set(services.rows.find('currency_rates', { organization_id: null }).map(({ id }) => id));
  const change = (id: string, row: RowChange['row']): RowChange => ({ table: 'currency_rates', id, row });
  const changes = [
    ...[...known].filter((id) => !wanted.has(id)).map((id) => change(id, null)),
    ...[...wanted].filter(([id]) => !known.has(id)).map(([id, row]) => change(id, row)),
  ];
  if (changes.length > 0) applyChanges(services, null, changes);
};
