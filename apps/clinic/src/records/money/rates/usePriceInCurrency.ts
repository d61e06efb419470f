import { convertAmount, roundToCents } from '@quorvelane/domain/currencies';
import { useRef } from 'react';
import { required, type Validator } from '#/components/forms/validators';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { useClosestCurrencyRates } from './useClosestCurrencyRates';

type Listed = { amount: number; currency: string };
type Entered = { amount: AmountValue; currency: string | null | undefined };

/** Converts an amount into another currency; null if the clinic has no rate. */
export type Convert = (listed: Listed, currency: string) => number | null;

/**
 * For a price field that is filled in from a price list. `convert` gives the listed price in another currency, at
 * today's rate. `amountIn` gives the field's new amount when the user chooses another currency: a listed price is
 * converted, while one that was typed is cleared, and restored with its own currency. `validate` then requires a new
 * amount: without it, changing the currency would make the work free.
 */
export const usePriceInCurrency = (listed: Listed | undefined) => {
  const { organizationId } = useOrganization();
  const rates = useClosestCurrencyRates({
    organizationId,
    fromCurrency: listed?.currency,
    toCurrencies: useEnabledCurrencies(),
    paidAt: null,
  });
  const agreed = useRef<Entered>(undefined);
  const isToBeAgreed = useRef(false);

  const convert: Convert = ({ amount, currency }, wanted) => {
    if (currency === wanted) return amount;
    const state = rates[wanted];
    return state && 'rate' in state ? roundToCents(convertAmount(amount, currency, wanted, state.rate)) : null;
  };
  const amountIn = (currency: string, before: Entered): AmountValue => {
    // The first chosen currency does not change the amount.
    if (!before.currency || before.currency === currency) return before.amount;
    const amount = readAmount(before.amount);
    if (amount === null && agreed.current?.currency === currency) return agreed.current.amount;
    if (amount !== null) isToBeAgreed.current = true;
    if (listed && amount === convert(listed, before.currency)) return convert(listed, currency);
    if (amount !== null) agreed.current = before;
    return null;
  };
  const validate: Validator<AmountValue> = (amount) => (isToBeAgreed.current ? required(amount) : undefined);
  return { convert, amountIn, validate };
};
