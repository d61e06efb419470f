/*
 * Turns a payment state that was already worked out into words, an amount, or both. The state's
 * kind picks the branch and brings the figure shown there; the screen's width decides whether
 * words are needed.
 */
import { StyledCurrency } from '../../../../components/money/StyledCurrency';
import { Text } from '../../../../components/Text';
import { useIsAtLeast } from '../../../../components/viewport';
import type { TreatmentPaymentState } from '../../../../records/money/treatmentPaymentState';

type Props = {
  state: TreatmentPaymentState;
  currency: string | null;
  words: { unpaid: string; settled: string; overpaid: string };
};

/** What is left to pay, at the end of an account's row. A column that says so needs no words beside the amount. */
export function RemainingAmount({ state, currency, words }: Props) {
  const hasColumns = useIsAtLeast('xl');
  // Takes the amount as an argument because the states name it differently: `amount` when nothing
  // was paid, `remaining` after a part was.
  const owed = (amount: number) => (
    <StyledCurrency amount={amount} currency={currency} size={hasColumns ? 'md' : 'xs'} variant="negative" />
  );
  // There is no default branch, so a state added to the type needs a case of its own here.
  switch (state.state) {
    case 'unpaid':
      return hasColumns ? owed(state.amount) : <Text className="text-error-600 text-xs">{words.unpaid}</Text>;
    case 'partially-paid':
      if (hasColumns) return owed(state.remaining);
      return (
        <Text className="text-typography-500 text-xs">
          {'باقٍ '}
          {owed(state.remaining)}
        </Text>
      );
    case 'fully-paid':
      return <Text className="text-typography-500 text-xs">{words.settled}</Text>;
    case 'overpaid':
      return (
        <Text className="text-warning-700 text-xs">
          {`${words.overpaid} `}
          <StyledCurrency amount={state.excess} currency={currency} size="xs" variant="warning" bold />
        </Text>
      );
  }
}
