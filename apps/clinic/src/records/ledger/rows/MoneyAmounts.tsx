import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import type { TransactionListRow } from '../list/TransactionListRow';
import { isCredit } from './describeTransaction';
import { type ShownAmount, signedDisplayAmount } from './transactionListItems';

type Props = {
  /** The row of the amount, or the rows of which it is the sum. */
  rows: readonly TransactionListRow[];
  amounts?: readonly ShownAmount[];
  size?: 'sm' | 'md';
  bold?: boolean;
};

/** Amounts, coloured by whether they came in, went out, or are a patient's credit. Unpaid amounts stay neutral. */
export const MoneyAmounts = ({ rows, amounts, size, bold }: Props) => {
  const shown = amounts ?? rows.flatMap((row) => signedDisplayAmount(row) ?? []);
  const isDue = rows.every(({ paid_at }) => !paid_at);
  const paidTone = (amount: number) => (rows.every(isCredit) ? 'credit' : amount < 0 ? 'negative' : 'positive');
  return (
    <View className="shrink-0 items-end">
      {shown.map(({ amount, currency }) => (
        <StyledCurrency
          key={currency}
          amount={amount}
          currency={currency}
          size={size}
          bold={bold}
          signDisplay="exceptZero"
          variant={isDue ? 'neutral' : paidTone(amount)}
        />
      ))}
    </View>
  );
};
