import { roundToCents } from '@quorvelane/domain/currencies';
import type { Convert } from '#/records/money/rates/usePriceInCurrency';
import { applyUnitPrice, parsePricingUnit, resolveUnitQuantity } from '#/records/services/unitPricing';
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

/** A further tooth is added at its listed price, or like the others where that is unknown in the treatment's currency. */
const agreedPriceAfter = (amount: number, currency: string, before: Priced, now: Priced, convert: Convert): number => {
  const quantityOf = ({ service, toothCount }: Priced) =>
    resolveUnitQuantity(parsePricingUnit(service?.unit), toothCount);
  const [former, quantity] = [quantityOf(before), quantityOf(now)];
  const further = quantity - former;
  const perTooth = now.service && listedPrice(now.service, 1);
  const added = further > 0 && perTooth ? convert(perTooth, currency) : null;
  return roundToCents(added === null ? (amount * quantity) / former : amount + added * further);
};

/**
 * The price after the user chose another service or other teeth; undefined if it does not change. Another service sets
 * its own price. With other teeth, a listed price follows the list, in any currency. One that was agreed otherwise, or
 * listed formerly, keeps what was agreed for the teeth that remain. A price agreed before any tooth was chosen is for all
 * of them, and what was done for nothing stays free.
 */
export const priceAfter = (entered: Price, before: Priced, now: Priced, convert: Convert): Price | undefined => {
  const expected = before.service && listedPrice(before.service, before.toothCount);
  const next = now.service && listedPrice(now.service, now.toothCount);
  if (next && before.service !== now.service) return next;
  const { currency } = entered;
  const amount = readAmount(entered.amount);
  if (!expected || !currency || amount === null) return undefined;
  if (amount === convert(expected, currency)) return { amount: next ? convert(next, currency) : null, currency };
  if (!next || amount === 0 || before.toothCount === 0) return undefined;
  return { amount: agreedPriceAfter(amount, currency, before, now, convert), currency };
};
