import type { Convert } from '#/records/money/rates/usePriceInCurrency';
import { applyUnitPrice, parsePricingUnit } from '#/records/services/unitPricing';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';

/** The clinic's price for a service. */
export type ServicePrice = { amount?: number | null; currency?: string | null; unit?: string | null };

export type Price = { amount: AmountValue; currency: string | null | undefined };

/** The price of a treatment with the given number of teeth; undefined if the service has no price. */
export const listedPrice = ({ amount, currency, unit }: ServicePrice, toothCount: number) =>
  typeof amount === 'number' && currency
    ? { amount: applyUnitPrice(amount, parsePricingUnit(unit), toothCount), currency }
    : undefined;

/** What a treatment's price depends on. */
export type Priced = { service?: ServicePrice; toothCount: number };

/**
 * The price after the user chose another service or other teeth; undefined if it does not change. Another service sets
 * its own price. Other teeth change the price only if it still equals the listed one, in any currency.
 */
export const priceAfter = (entered: Price, before: Priced, now: Priced, convert: Convert): Price | undefined => {
  const expected = before.service && listedPrice(before.service, before.toothCount);
  const next = now.service && listedPrice(now.service, now.toothCount);
  if (next && before.service !== now.service) return next;
  const { currency } = entered;
  const amount = readAmount(entered.amount);
  if (!expected || !currency || amount === null || amount !== convert(expected, currency)) return undefined;
  return { amount: next ? convert(next, currency) : null, currency };
};
