import { Constants, type Enum } from '@quorvelane/domain/enums';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { makeCalendar } from './calendar.ts';
import { UNITS_PER_DOLLAR } from './content/catalogue.ts';

const RATES_PER_YEAR = 26;

/** What every clinic gets from the service itself: exchange rates, and the notes on what is new. */
export const writeSharedRows = ({ rows }: Pick<Services, 'rows'>, { years = 2 } = {}) => {
  const calendar = makeCalendar(new Date());
  for (const [currency, units] of Object.entries(UNITS_PER_DOLLAR) as [Enum<'Currency'>, number][]) {
    for (let step = 0; step <= years * RATES_PER_YEAR; step++) {
      // A little weaker every fortnight back, so that old payments were worth something else.
      const rate = units * (1 - step * 0.002);
      const timestamp = calendar.at(-step * 14, 8 * 60);
      rows.write('currency_rates', {
        id: stableId('rate', currency, String(step)),
        one_of_currency: 'USD',
        equals_x_of_currency: currency,
        buy_rate: Number(rate.toPrecision(6)),
        sell_rate: Number((rate * 1.01).toPrecision(6)),
        source: 'exchangerate_api',
        timestamp,
        created_at: timestamp,
        updated_at: timestamp,
      });
    }
  }
  for (const type of Constants.public.Enums.tip_type) {
    const viewable_from = calendar.at(-60, 0);
    const times = { created_at: viewable_from, updated_at: viewable_from };
    rows.write('tips', { id: stableId('tip', type), type, intrusive: 0, viewable_from, ...times });
  }
};
