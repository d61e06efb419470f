import {
  acceptedCurrencies,
  type CurrencyRateRow,
  convertAmount,
  pickClosestCurrencyRate,
  roundToCents,
} from '@quorvelane/domain/currencies';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Rows } from '../store/rows.ts';

/** Converts at the rate that held for a clinic at a moment; null without one. It reads each pair's rates once. */
export const makeConverter = (rows: Rows) => {
  const ratesByPair = new Map<string, StoredRow<'currency_rates'>[]>();

  /** All rates between two currencies, the newest first, a clinic's own before those of all clinics. */
  const ratesBetween = (from: string, to: string) => {
    const pair = `${from}/${to}`;
    const known = ratesByPair.get(pair);
    if (known) return known;
    const rates = acceptedCurrencies(from).flatMap((one) =>
      acceptedCurrencies(to).flatMap((other) => [
        ...rows.find('currency_rates', { one_of_currency: one, equals_x_of_currency: other }),
        ...rows.find('currency_rates', { one_of_currency: other, equals_x_of_currency: one }),
      ]),
    );
    const order = (row: CurrencyRateRow & { organization_id: string | null }) =>
      `${row.timestamp} ${row.organization_id ? 1 : 0}`;
    rates.sort((a, b) => (order(a) < order(b) ? 1 : -1));
    ratesByPair.set(pair, rates);
    return rates;
  };

  return (organizationId: string, amount: number, from: string, to: string, at: string): number | null => {
    const candidates = ratesBetween(from, to).filter(
      (rate) => (rate.timestamp ?? '') <= at && [null, organizationId].includes(rate.organization_id),
    );
    const rate = pickClosestCurrencyRate(candidates, { paidAt: new Date(at), fromCurrency: from, toCurrency: to });
    return rate && roundToCents(convertAmount(amount, from, to, rate));
  };
};
