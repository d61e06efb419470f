import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { type CurrencyTone, StyledCurrency } from '../../../components/money/StyledCurrency';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { SummaryCard } from '../../../components/summary/SummaryCard';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { mergeClasses } from '../../../utils/mergeClasses';
import type { BalanceLabels } from './balanceLabels';
import { type BalanceAmounts, balancePieData, getBalanceState, getNetBalance } from './balanceState';

/** What was paid; what is left is the track beneath. */
const BAR_COLOURS: Readonly<Record<string, string>> = { paid: 'bg-outline-400', overpaid: 'bg-warning-600' };

const BalanceBar = ({ balance }: { balance: BalanceAmounts }) => (
  <View aria-hidden className="my-1 h-1 w-full flex-row overflow-hidden rounded-full bg-background-300">
    {balancePieData(balance).map(({ id, name, value }) => (
      <View key={id} className={BAR_COLOURS[name]} style={{ flexGrow: value }} />
    ))}
  </View>
);

type Props = {
  currency: string;
  /** All of it, up to the end of a period if there is one. */
  balance: BalanceAmounts;
  /** What fell due and what was paid within the period to which the balance is narrowed. */
  period?: BalanceAmounts;
  labels: Required<BalanceLabels>;
  /** The amounts stand side by side, where there is room. */
  isSpread?: boolean;
  /** One of several, below a headline. */
  isSmall?: boolean;
  /** What the clinic itself has paid is no gain, and not shown as one. */
  isPaidByClinic?: boolean;
  titleAccessory?: ReactNode;
  /** What there is to say about the amounts. */
  children?: ReactNode;
  className?: string;
  testID?: string;
};

/** What somebody owes in one currency, or has paid too much, and how that comes about. */
export function BalanceSummaryCard({
  currency,
  balance,
  period,
  labels,
  isSpread = false,
  isSmall = false,
  isPaidByClinic = false,
  titleAccessory,
  children,
  className,
  testID,
}: Props) {
  const { amountFormatter } = useLocale();
  const { remaining, overpaid } = getNetBalance(balance);
  const state = getBalanceState(balance);
  const net =
    state === 'overpaid'
      ? { label: labels.overpaid, amount: overpaid, tone: 'warning' as const }
      : { label: labels.remaining, amount: remaining, tone: state === 'owing' ? ('negative' as const) : undefined };
  const { paid, total } = period ?? balance;
  const amountOf = (amount: number, tone?: CurrencyTone) => (
    <StyledCurrency amount={amount} currency={currency} size={isSmall ? 'md' : 'xl'} variant={tone} bold />
  );
  const parts = [
    { label: labels.paid, amount: paid, tone: paid > 0 && !isPaidByClinic ? ('positive' as const) : undefined },
    { label: labels.total, amount: total },
  ];

  const netCard = (
    <SummaryCard
      title={net.label}
      titleAccessory={titleAccessory}
      className={mergeClasses('grow', isSmall ? 'min-w-32' : 'min-w-36', !isSpread && className)}
      testID={isSpread ? undefined : testID}
    >
      {amountOf(net.amount, net.tone)}
      {!isSpread && !period && (
        <>
          <BalanceBar balance={balance} />
          <SensitiveText className="text-typography-500 text-xs">
            {`${labels.paid} `}
            <Text className="font-num text-typography-500 text-xs">{amountFormatter.format(paid)}</Text>
            {' من '}
            <Text className="font-num text-typography-500 text-xs">{amountFormatter.format(total)}</Text>
          </SensitiveText>
        </>
      )}
      {!isSpread &&
        period &&
        parts.map(({ label, amount }) => (
          <Text key={label} className="text-typography-500 text-xs">
            {`${label} `}
            <StyledCurrency amount={amount} currency={currency} size="xs" />
          </Text>
        ))}
      {children}
    </SummaryCard>
  );
  if (!isSpread) return netCard;
  return (
    <View testID={testID} className={mergeClasses('grow-[3] flex-row gap-4', className)}>
      {netCard}
      {parts.map(({ label, amount, tone }) => (
        <Fragment key={label}>
          <View className="w-px bg-outline-200" />
          <SummaryCard title={label} className="min-w-32 grow">
            {amountOf(amount, tone)}
          </SummaryCard>
        </Fragment>
      ))}
    </View>
  );
}
