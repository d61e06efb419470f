import { convertAmount, roundToCents } from '@quorvelane/domain/currencies';
import { useRef } from 'react';
import { required, type Validator } from '#/components/forms/validators';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { useClosestCurrencyRates } from './useClosestCurrencyRates';

type Listed = { amount: number; currency: string };
type Entered = { amount: AmountValue; currency: string | null | undefined };

/** An amount in another currency; null where the clinic has no rate. */
export type Convert = (listed: Listed, currency: string) => number | null;

/**
 * For a price that comes from a list: `convert` says what the list's price is in another currency today. `amountIn` is
 * asked when another currency was chosen, with what stood there before. The list's price is converted, while one that
 * somebody agreed on is to be agreed on anew; back in its own currency, it returns. `validate` asks for it: else
 * somebody who only meant to change the currency would give the work away.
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
    // An amount that had no currency yet gets its first.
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
