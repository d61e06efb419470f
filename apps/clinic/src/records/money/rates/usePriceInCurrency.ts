import { convertAmount, roundToCents } from '@quorvelane/domain/currencies';
import { useRef, useState } from 'react';
import { required, type Validator } from '#/components/forms/validators';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { useClosestCurrencyRates } from './useClosestCurrencyRates';

type Listed = { amount: number; currency: string };
type Entered = { amount: AmountValue; currency: string | null | undefined; isTyped: boolean };

/** Converts an amount into another currency; null if the clinic has no rate. */
export type Convert = (listed: Listed, currency: string) => number | null;

/** Converts amounts of one currency at today's rates. */
const useConvert = (fromCurrency: string | null | undefined): Convert => {
  const { organizationId } = useOrganization();
  const toCurrencies = useEnabledCurrencies();
  const rates = useClosestCurrencyRates({ organizationId, fromCurrency, toCurrencies, paidAt: null });
  return ({ amount, currency }, wanted) => {
    if (currency === wanted) return amount;
    const state = rates[wanted];
    return state && 'rate' in state ? roundToCents(convertAmount(amount, currency, wanted, state.rate)) : null;
  };
};

/**
 * For a price field that is filled in from a price list. `convert` gives the listed price in another currency.
 * `amountIn` gives the field's new amount when the user chooses another currency. Typed digits stay, since people type a
 * price before they choose what it is in. One from the list or the database keeps its worth, and is exactly what it was
 * if they go back. Without a rate it is cleared, and `validate` requires a new one (`isNeeded`): the work would otherwise
 * become free.
 */
export const usePriceInCurrency = (listed: Listed | undefined, enteredCurrency: string | null | undefined) => {
  const convert = useConvert(listed?.currency);
  const convertEntered = useConvert(enteredCurrency);
  const [isNeeded, setIsNeeded] = useState(false);
  /** The same price in each currency that was chosen so far: converted to and fro, it would lose cents. */
  const inCurrencies = useRef(new Map<string, number | null>());

  const amountIn = (currency: string, before: Entered): AmountValue => {
    // The first chosen currency does not change the amount.
    if (before.isTyped || !before.currency || before.currency === currency) return before.amount;
    const amount = readAmount(before.amount);
    if (inCurrencies.current.get(before.currency) !== amount) {
      inCurrencies.current = new Map([[before.currency, amount]]);
    }
    const known = inCurrencies.current.get(currency);
    if (known !== undefined) return known;
    if (amount === null) return null;
    const isListed = listed && amount === convert(listed, before.currency);
    const next = isListed ? convert(listed, currency) : convertEntered({ amount, currency: before.currency }, currency);
    inCurrencies.current.set(currency, next);
    if (next === null) setIsNeeded(true);
    return next;
  };
  const validate: Validator<AmountValue> = (amount) => (isNeeded ? required(amount) : undefined);
  return { convert, amountIn, validate, isNeeded };
};
