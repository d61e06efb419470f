import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { isCurrency } from '@quorvelane/domain/enabledCurrencies';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { COPY } from './copy';
import { toCurrency, toNumber } from './metadata';

type Props = { amount: number | null; currency: string | null };

export const Money = ({ amount, currency }: Props) => {
  if (amount === null) return COPY.generic.emptyValue;
  // An unknown currency has no symbol, and another's would be wrong.
  const isUnknown = !!currency && !isCurrency(currency);
  return (
    <StyledCurrency amount={amount} currency={isUnknown ? null : currency} isSymbolHidden={isUnknown} size="sm" bold />
  );
};

/** The old and the new amount, each with its currency at that time; null if neither amount nor currency changed. */
export const moneyChange = (
  { snapshot, diff }: AuditMetadataV2,
  [amountField, currencyField]: readonly [string, string] = ['amount', 'currency'],
) => {
  const amount = diff?.[amountField];
  const currency = diff?.[currencyField];
  if (!amount && !currency) return null;
  const moneyOf = (side: 'before' | 'after') => (
    <Money
      amount={toNumber(amount ? amount[side] : snapshot?.[amountField])}
      currency={toCurrency(currency ? currency[side] : snapshot?.[currencyField])}
    />
  );
  return { oldAmount: moneyOf('before'), newAmount: moneyOf('after') };
};
