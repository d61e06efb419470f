import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import type { ComponentProps } from 'react';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { useHasRoomForColumns } from '#/components/viewport';
import { getTreatmentPaymentState } from '#/records/money/treatmentPaymentState';

export type Bill = {
  /** What the lab or the doctor earned. */
  earned: number | null;
  paid: number;
  /** Below 0 where too much was paid. */
  remaining: number;
  currency: string | null;
};

export type PaymentWords = { unpaid: string; 'fully-paid': string; overpaid: string };

/** In a narrow column the currency moves below its digits as a whole. `size` is for where there are no columns. */
export const ColumnAmount = ({ size, ...amount }: ComponentProps<typeof StyledCurrency>) => (
  <StyledCurrency
    {...amount}
    size={useHasRoomForColumns() ? 'sm' : size}
    className="max-w-full shrink"
    currencySymbolClassName="web:inline-block"
  />
);

/** What was paid already, in its column. */
export const PaidAmount = ({ bill: { paid, remaining, currency } }: { bill: Bill }) =>
  paid > 0 ? (
    <ColumnAmount amount={paid} currency={currency} />
  ) : (
    hasPositiveAmount(remaining) && <Text className="text-sm text-typography-500">لم يُدفع</Text>
  );

/** What is left to pay, at the end of a row. A column that says so needs no words beside the amount. */
export function RemainingAmount({ bill, words }: { bill: Bill; words: PaymentWords }) {
  const { earned, paid, remaining, currency } = bill;
  const hasColumns = useHasRoomForColumns();
  // The price isn't known yet.
  if (earned === null && paid === 0) return null;
  const owed = <ColumnAmount amount={remaining} currency={currency} size="xs" variant="negative" />;
  const state = getTreatmentPaymentState({ amount: earned, remainingAmount: remaining, currency });
  switch (state.state) {
    case 'unpaid':
      return hasColumns ? owed : <Text className="text-error-600 text-xs">{words.unpaid}</Text>;
    case 'partially-paid':
      if (hasColumns) return owed;
      return (
        <Text className="text-typography-500 text-xs">
          {'باقٍ '}
          {owed}
        </Text>
      );
    case 'fully-paid':
      return <Text className="text-typography-500 text-xs">{words['fully-paid']}</Text>;
    case 'overpaid':
      return (
        <Text className="text-warning-700 text-xs">
          {`${words.overpaid} `}
          <StyledCurrency amount={state.excess} currency={currency} size="xs" variant="warning" bold />
        </Text>
      );
  }
}
