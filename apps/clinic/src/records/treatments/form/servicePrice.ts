import type { Convert } from '#/records/money/rates/usePriceInCurrency';
import { applyUnitPrice, parsePricingUnit } from '#/records/services/unitPricing';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';

/** What the clinic takes for a service. */
export type ServicePrice = { amount?: number | null; currency?: string | null; unit?: string | null };

export type Price = { amount: AmountValue; currency: string | null | undefined };

/** What a treatment of so many teeth costs; undefined for a service without a price. */
export const listedPrice = ({ amount, currency, unit }: ServicePrice, toothCount: number) =>
  typeof amount === 'number' && currency
    ? { amount: applyUnitPrice(amount, parsePricingUnit(unit), toothCount), currency }
    : undefined;

/** What a treatment is priced by. */
export type Priced = { service?: ServicePrice; toothCount: number };

/**
 * The price after another service or other teeth were chosen. A service brings its price along; for other teeth the
 * price follows, in whichever currency, until somebody agreed on one of their own. Undefined: it stays as it is.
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
