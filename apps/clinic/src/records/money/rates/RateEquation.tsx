import type { CurrencyRate } from '@quorvelane/domain/currencies';
import type { ComponentType } from 'react';
import type { TextProps } from 'react-native';
import { StyledCurrency } from '../../../components/money/StyledCurrency';

/** A line never ends within an equation. */
const EQUALS = '\u00a0=\u00a0';

type Props = {
  rate: CurrencyRate;
  fromCurrency: string;
  toCurrency: string;
  textComponent: ComponentType<TextProps>;
  className: string;
};

/** What one unit of the dearer currency is worth in the other. */
export function RateEquation({ rate: { buy_rate: rate }, fromCurrency, toCurrency, textComponent, className }: Props) {
  const isSourceDearer = rate >= 1;
  const side = (amount: number, currency: string) => (
    <StyledCurrency
      {...{ amount, currency, textComponent, className }}
      size="xs"
      bold
      inheritColor
      compact={false}
      sensitive={false}
    />
  );
  return (
    <>
      {side(isSourceDearer ? 1 : 1 / rate, fromCurrency)}
      {EQUALS}
      {side(isSourceDearer ? rate : 1, toCurrency)}
    </>
  );
}
