import { DAY_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import type { Pair } from './statedRates.ts';

type RateRow = Partial<StoredRow<'currency_rates'>>;

/** By their ids. */
export type RateRows = Map<string, RateRow>;

/** Counted from 1970. */
export const dayOf = (time: Date): number => Math.floor(time.getTime() / DAY_MS);

/**
 * Every device holds this table: the older the days, the fewer of them stay. Whoever enters a payment of the last half
 * year still finds a rate that does not count as old.
 */
export const daysApart = (day: number, today: number): number => {
  const age = today - day;
  return age < 8 ? 1 : age < 184 ? 8 : 64;
};

export const rateRow = (
  pair: Pair,
  day: number,
  rate: Pick<RateRow, 'buy_rate' | 'sell_rate' | 'source'>,
): [id: string, row: RateRow] => {
  const [one_of_currency, equals_x_of_currency] = pair;
  const timestamp = new Date(day * DAY_MS).toISOString();
  const times = { timestamp, created_at: timestamp, updated_at: timestamp };
  const { buy_rate, sell_rate, source } = rate;
  const stated = { one_of_currency, equals_x_of_currency, buy_rate, sell_rate, source };
  return [stableId('rate', ...pair, timestamp), { ...stated, ...times }];
};

type Needs = Pick<Services, 'store' | 'rows'>;

export const sharedRates = ({ rows }: Needs) => rows.find('currency_rates', { organization_id: null });

/** Leaves these rates to all clinics, and no others. */
export const replaceRates = (services: Needs, wanted: RateRows): void => {
  const known = new Map(sharedRates(services).map((row) => [row.id, row]));
  const change = (id: string, row: RowChange['row']): RowChange => ({ table: 'currency_rates', id, row });
  const changes = [
    ...[...known.keys()].filter((id) => !wanted.has(id)).map((id) => change(id, null)),
    ...[...wanted].filter(([id, row]) => known.get(id)?.buy_rate !== row.buy_rate).map(([id, row]) => change(id, row)),
  ];
  if (changes.length > 0) applyChanges(services, null, changes);
};
