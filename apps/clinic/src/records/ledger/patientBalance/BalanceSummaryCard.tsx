import type { ReactNode } from 'react';
import { View } from 'react-native';
import { type CurrencyTone, StyledCurrency } from '#/components/money/StyledCurrency';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { FigureRow } from '#/components/summary/FigureRow';
import { SummaryCard } from '#/components/summary/SummaryCard';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { BalanceLabels } from './balanceLabels';
import { type BalanceAmounts, balancePieData, getBalanceState, getNetBalance } from './balanceState';

/** The colours of the paid part. The remaining part is the bar's background. */
const BAR_COLOURS: Readonly<Record<string, string>> = { paid: 'bg-outline-400', overpaid: 'bg-warning-600' };

const BalanceBar = ({ balance }: { balance: BalanceAmounts }) => (
  <View aria-hidden className="my-1 h-1 w-full flex-row overflow-hidden rounded-full bg-background-300">
    {balancePieData(balance).map(({ id, name, value }) => (
      <View key={id} className={BAR_COLOURS[name]} style={{ flexGrow: value }} />
    ))}
  </View>
);

type Shown = {
  currency: string;
  /** The amounts up to the end of the period, or of all time. */
  balance: BalanceAmounts;
  /** What fell due and was paid within the period, if there is one. */
  period?: BalanceAmounts;
};
type Labels = Required<BalanceLabels>;

/** The remaining amount, or the overpaid one. */
const netOf = (balance: BalanceAmounts, labels: Labels) => {
  const { remaining, overpaid } = getNetBalance(balance);
  const state = getBalanceState(balance);
  return state === 'overpaid'
    ? { label: labels.overpaid, amount: overpaid, tone: 'warning' as const, isOverpaid: true }
    : { label: labels.remaining, amount: remaining, tone: state === 'owing' ? ('negative' as const) : undefined };
};

type BalanceBreakdownProps = Shown & {
  labels: Labels;
  paidNote?: string;
  /** Whether to leave out the labels, which a line above already has. */
  isBrief?: boolean;
};

/** The paid and total amounts from which the remaining amount follows. */
function BalanceBreakdown({ currency, balance, period, labels, paidNote, isBrief = false }: BalanceBreakdownProps) {
  const { amountFormatter } = useLocale();
  if (!period) {
    return (
      <SensitiveText className="text-typography-500 text-xs">
        {!isBrief && `${labels.paid} `}
        <Text className="font-num text-typography-500 text-xs">{amountFormatter.format(balance.paid)}</Text>
        {' من '}
        <Text className="font-num text-typography-500 text-xs">{amountFormatter.format(balance.total)}</Text>
      </SensitiveText>
    );
  }
  return [
    { label: labels.paid, amount: period.paid, note: paidNote },
    { label: labels.total, amount: period.total },
  ].map(({ label, amount, note }) => (
    <Text key={label} className="text-typography-500 text-xs">
      {`${label} `}
      <StyledCurrency amount={amount} currency={currency} size="xs" />
      {note && `\n${note}`}
    </Text>
  ));
}

type Props = Shown & {
  labels: Labels;
  /** Whether the amounts are cards side by side. */
  isSpread?: boolean;
  /** Whether the clinic is the one who pays. Then paid amounts are not green. */
  isPaidByClinic?: boolean;
  /** Stands below the paid amount. */
  paidNote?: string;
  /** Whether the amounts are still being converted. */
  isPending?: boolean;
  /** The amounts of the single currencies, as smaller lines below the total. */
  parts?: readonly Shown[];
  titleAccessory?: ReactNode;
  /** Remarks on how the amounts were converted. They stand right below one that was, above the `parts`. */
  children?: ReactNode;
  /** Whether nothing of the remaining amount was converted, but only of the total. */
  isNetInCurrency?: boolean;
  /** A further card on the same row. */
  beside?: ReactNode;
  testID: string;
};

/** What somebody owes or has overpaid, with the amounts from which that follows. */
export function BalanceSummaryCard({
  labels,
  isSpread = false,
  isPaidByClinic = false,
  paidNote,
  isPending = false,
  parts = [],
  titleAccessory,
  children,
  isNetInCurrency = false,
  beside,
  testID,
  ...shown
}: Props) {
  const { currency, balance, period } = shown;
  const net = netOf(balance, labels);
  const headlineOf = (amount: number, tone?: CurrencyTone) =>
    isPending ? (
      <Text className="text-typography-500 text-xl">…</Text>
    ) : (
      <StyledCurrency amount={amount} currency={currency} size="xl" variant={tone} bold />
    );
  const partIDOf = (part: Shown) => `${testID}-${part.currency}`;
  const netOfPart = (part: Shown) => {
    const { label, amount, tone, isOverpaid } = netOf(part.balance, labels);
    return (
      <Text className="text-typography-500 text-xs">
        <StyledCurrency amount={amount} currency={part.currency} size="sm" variant={tone} bold />
        {isOverpaid && ` ${label}`}
      </Text>
    );
  };

  if (!isSpread) {
    return (
      <FigureRow testID={testID}>
        <SummaryCard title={net.label} titleAccessory={titleAccessory}>
          {headlineOf(net.amount, net.tone)}
          {!isPending && !period && <BalanceBar balance={balance} />}
          {!isPending && <BalanceBreakdown {...shown} labels={labels} paidNote={paidNote} />}
          {children}
          {parts.map((part) => (
            <View
              key={part.currency}
              testID={partIDOf(part)}
              className="flex-row flex-wrap items-baseline justify-between gap-x-3"
            >
              {netOfPart(part)}
              <BalanceBreakdown {...part} labels={labels} isBrief />
            </View>
          ))}
        </SummaryCard>
        {beside}
      </FigureRow>
    );
  }
  const paidTone = (paid: number) => (paid > 0 && !isPaidByClinic ? ('positive' as const) : undefined);
  const columns = [
    { label: labels.paid, amountOf: ({ paid }: BalanceAmounts) => paid, toneOf: paidTone },
    { label: labels.total, amountOf: ({ total }: BalanceAmounts) => total, toneOf: () => undefined },
  ];
  return (
    <FigureRow testID={testID}>
      <SummaryCard title={net.label} titleAccessory={titleAccessory}>
        {headlineOf(net.amount, net.tone)}
        {!isNetInCurrency && children}
        {parts.map((part) => (
          <View key={part.currency} testID={partIDOf(part)}>
            {netOfPart(part)}
          </View>
        ))}
      </SummaryCard>
      {columns.map(({ label, amountOf, toneOf }) => (
        <SummaryCard key={label} title={label}>
          {headlineOf(amountOf(period ?? balance), toneOf(amountOf(period ?? balance)))}
          {paidNote && label === labels.paid && <Text className="text-typography-500 text-xs">{paidNote}</Text>}
          {isNetInCurrency && label === labels.total && children}
          {parts.map((part) => {
            const amount = amountOf(part.period ?? part.balance);
            return (
              <StyledCurrency
                key={part.currency}
                testID={partIDOf(part)}
                amount={amount}
                currency={part.currency}
                size="sm"
                variant={toneOf(amount)}
              />
            );
          })}
        </SummaryCard>
      ))}
      {beside}
    </FigureRow>
  );
}
