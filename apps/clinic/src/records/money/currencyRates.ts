import {
  acceptedCurrencies,
  type CurrencyRate,
  type CurrencyRateRow,
  pickClosestCurrencyRate,
  requiresCurrencyRateLookup,
} from '@quorvelane/domain/currencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

export const MAX_RATE_AGE_DAYS = 10;
const DAY_MS = 24 * 60 * 60 * 1000;

type Pair = { fromCurrency: string; toCurrency: string };
type Asked = { organizationId: string; paidAt: Date; fromCurrency: string };

/** Whether a row says how the two currencies compare, either way round. */
export const currencyRateRowMatchesPair = (row: CurrencyRateRow, { fromCurrency, toCurrency }: Pair) => {
  const [one, other] = [row.one_of_currency ?? '', row.equals_x_of_currency ?? ''];
  const [from, to] = [acceptedCurrencies(fromCurrency), acceptedCurrencies(toCurrency)];
  return (from.includes(one) && to.includes(other)) || (to.includes(one) && from.includes(other));
};

/** The rates from one currency into several, newest first; null when none of them needs one. */
export const buildMultiCurrencyRateCandidatesQuery = ({
  organizationId,
  paidAt,
  fromCurrency,
  toCurrencies,
}: Asked & { toCurrencies: readonly string[] }) => {
  const targets = toCurrencies.filter((currency) => requiresCurrencyRateLookup(fromCurrency, currency));
  if (targets.length === 0) return null;
  const from = acceptedCurrencies(fromCurrency);
  const to = targets.flatMap(acceptedCurrencies);
  return (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('currency_rates')
      .select(['buy_rate', 'sell_rate', 'timestamp', 'one_of_currency', 'equals_x_of_currency'])
      .where((row) => row.or([row('organization_id', '=', organizationId), row('organization_id', 'is', null)]))
      .where('timestamp', '<=', paidAt.toISOString())
      .where((row) =>
        row.or([
          row.and([row('one_of_currency', 'in', from), row('equals_x_of_currency', 'in', to)]),
          row.and([row('one_of_currency', 'in', to), row('equals_x_of_currency', 'in', from)]),
        ]),
      )
      .orderBy('timestamp', 'desc')
      // The clinic's own rate before that of everybody.
      .orderBy((row) => row('organization_id', 'is', null));
};

export const buildClosestCurrencyRateCandidatesQuery = ({ toCurrency, ...asked }: Asked & Pair) =>
  buildMultiCurrencyRateCandidatesQuery({ ...asked, toCurrencies: [toCurrency] });

/** The rate that held at a moment; null when the clinic has none. */
export const getClosestCurrencyRate = async (
  db: Kysely<ClinicDatabase>,
  asked: Asked & Pair,
): Promise<CurrencyRate | null> => {
  const candidates = await buildClosestCurrencyRateCandidatesQuery(asked)?.(db).execute();
  return pickClosestCurrencyRate(candidates ?? [], asked);
};

/** An old rate is used all the same, and marked. */
export const isRateStale = (rate: CurrencyRate, at: Date) =>
  at.getTime() - rate.timestamp.getTime() > MAX_RATE_AGE_DAYS * DAY_MS;
