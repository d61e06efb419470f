import {
  acceptedCurrencies,
  BEFORE_FIRST_RATE,
  type CurrencyRate,
  type CurrencyRateRow,
  pickClosestCurrencyRate,
  requiresCurrencyRateLookup,
} from '@quorvelane/domain/currencies';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

export const MAX_RATE_AGE_DAYS = 10;

type Pair = { fromCurrency: string; toCurrency: string };
/** `paidAt: null` means now, that is, when the query runs. It runs again when a new rate arrives. */
type Moment = { organizationId: string; paidAt: Date | null };
type Asked = Moment & { fromCurrency: string };

/** Whether a row has the rate between the two currencies, in either direction. */
export const currencyRateRowMatchesPair = (row: CurrencyRateRow, { fromCurrency, toCurrency }: Pair) => {
  const [one, other] = [row.one_of_currency ?? '', row.equals_x_of_currency ?? ''];
  const [from, to] = [acceptedCurrencies(fromCurrency), acceptedCurrencies(toCurrency)];
  return (from.includes(one) && to.includes(other)) || (to.includes(one) && from.includes(other));
};

/**
 * The rates between two groups of currencies in both directions, newest first. Only the latest of each direction is
 * read, because a year has hundreds.
 */
const ratesBetween =
  ({ organizationId, paidAt }: Moment, some: readonly string[], others: readonly string[]) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('currency_rates')
      // SQLite takes the other columns from the row that has the maximum.
      .select((row) => row.fn.max('timestamp').as('timestamp'))
      .select(['buy_rate', 'sell_rate', 'one_of_currency', 'equals_x_of_currency'])
      .where((row) => row.or([row('organization_id', '=', organizationId), row('organization_id', 'is', null)]))
      .where('timestamp', '<=', (paidAt ?? new Date()).toISOString())
      .where((row) =>
        row.or([
          row.and([row('one_of_currency', 'in', some), row('equals_x_of_currency', 'in', others)]),
          row.and([row('one_of_currency', 'in', others), row('equals_x_of_currency', 'in', some)]),
        ]),
      )
      .groupBy(['one_of_currency', 'equals_x_of_currency', 'organization_id'])
      .orderBy('timestamp', 'desc')
      // The clinic's own rates take precedence over the general ones.
      .orderBy((row) => row('organization_id', 'is', null));

export type CurrencyRatesQuery = ReturnType<typeof ratesBetween>;

/** The rates from one currency into several; null if none is needed. */
export const buildMultiCurrencyRateCandidatesQuery = ({
  fromCurrency,
  toCurrencies,
  ...moment
}: Asked & { toCurrencies: readonly string[] }): CurrencyRatesQuery | null => {
  const targets = toCurrencies.filter((currency) => requiresCurrencyRateLookup(fromCurrency, currency));
  if (targets.length === 0) return null;
  return ratesBetween(moment, acceptedCurrencies(fromCurrency), targets.flatMap(acceptedCurrencies));
};

export const buildClosestCurrencyRateCandidatesQuery = ({ toCurrency, ...asked }: Asked & Pair) =>
  buildMultiCurrencyRateCandidatesQuery({ ...asked, toCurrencies: [toCurrency] });

/** The rates between all pairs of currencies; null if none is needed. */
export const buildCurrencyRateMatrixQuery = ({
  currencies,
  ...moment
}: Moment & { currencies: readonly string[] }): CurrencyRatesQuery | null => {
  const isNeeded = currencies.some((one) => currencies.some((other) => requiresCurrencyRateLookup(one, other)));
  const accepted = [...new Set(currencies.flatMap(acceptedCurrencies))];
  return isNeeded ? ratesBetween(moment, accepted, accepted) : null;
};

/** The rate that applied at a given time; null if the clinic has none. */
export const getClosestCurrencyRate = async (
  db: Kysely<ClinicDatabase>,
  asked: Asked & Pair & { paidAt: Date },
): Promise<CurrencyRate | null> => {
  const candidates = await buildClosestCurrencyRateCandidatesQuery(asked)?.(db).execute();
  return pickClosestCurrencyRate(candidates ?? [], asked);
};

/** Whether a rate is outdated. It is still used, but with a warning. */
export const isRateStale = ({ timestamp }: Pick<CurrencyRate, 'timestamp'>, at: Date) =>
  timestamp.getTime() !== BEFORE_FIRST_RATE.getTime() &&
  at.getTime() - timestamp.getTime() > MAX_RATE_AGE_DAYS * DAY_MS;
