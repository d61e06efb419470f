import type { CurrencyRate } from '@quorvelane/domain/currencies';
import type { ComponentType } from 'react';
import type { TextProps } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';

const EQUALS = ' = ';

type Props = {
  rate: CurrencyRate;
  fromCurrency: string;
  toCurrency: string;
  textComponent: ComponentType<TextProps>;
  className: string;
};

/** The rate as an equation: one unit of the more valuable currency in the other. */
export function RateEquation({ rate: { buy_rate: rate }, fromCurrency, toCurrency, textComponent, className }: Props) {
  const Part = textComponent;
  const isSourceDearer = rate >= 1;
  const side = (amount: number, currency: string) => (
    <StyledCurrency
      {...{ amount, currency, textComponent, className }}
      size="xs"
      bold
      inheritColor
      compact={false}
      currencySymbolClassName="text-xs opacity-85"
      sensitive={false}
    />
  );
  return (
    // The equation never wraps, because half of it could be misread.
    <Part className={`text-xs web:whitespace-nowrap ${className}`}>
      {side(isSourceDearer ? 1 : 1 / rate, fromCurrency)}
      {EQUALS}
      {side(isSourceDearer ? rate : 1, toCurrency)}
    </Part>
  );
}
