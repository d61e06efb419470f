import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';
import { applyUnitPrice, parsePricingUnit } from '../../services/unitPricing';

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
 * price follows until somebody agreed on one of their own. Undefined: it stays as it is.
 */
export const priceAfter = (entered: Price, before: Priced, now: Priced): Price | undefined => {
  const expected = before.service && listedPrice(before.service, before.toothCount);
  const isListed = expected?.amount === readAmount(entered.amount) && expected?.currency === entered.currency;
  const isOtherService = before.service !== now.service;
  const next = now.service && listedPrice(now.service, now.toothCount);
  if (next) return isOtherService || isListed ? next : undefined;
  return expected && isListed ? { amount: null, currency: entered.currency } : undefined;
};
