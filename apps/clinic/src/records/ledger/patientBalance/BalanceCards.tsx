import { type ReactNode, useMemo } from 'react';
import { View } from 'react-native';
import { useIsMobile } from '#/components/viewport';
import { useShortDate } from '#/library/locale/useShortDate';
import { useOrganization } from '#/library/user/organizationContext';
import { ConvertedCaption } from '#/records/money/rates/convertedTotals/ConvertedCaption';
import { DisplayCurrencyMenu } from '#/records/money/rates/convertedTotals/DisplayCurrencyMenu';
import { useConversionDisplayCurrency } from '#/records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { useConvertCurrencyTotals } from '#/records/money/rates/convertedTotals/useConvertCurrencyTotals';
import { useCurrencyCardRank } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { BalanceSummaryCard } from './BalanceSummaryCard';
import { type BalanceLabels, periodBalanceLabels } from './balanceLabels';
import { type CurrencyBalance, getBalanceState } from './balanceState';

const CONVERSION_MESSAGES = {
  missing: 'تعذّر تحويل بعض العملات لعدم توفّر سعر العملة، وقد يكون الإجمالي غير دقيق',
  stale: 'استُخدمت في التحويل أسعار عملات قد تكون قديمة، وقد يكون الإجمالي غير دقيق',
};

const hasAmounts = ({ balance, period }: CurrencyBalance) =>
  [balance, period].some((amounts) => getBalanceState(amounts) !== 'empty');

type Look = {
  labels: Required<BalanceLabels>;
  isPeriod: boolean;
  isSpread: boolean;
  isPaidByClinic: boolean;
  paidNote: string | undefined;
  beside: ReactNode;
  testID: string;
};

/** The total of all currencies, at today's rates. */
function ConvertedBalance({ balances, isPeriod, testID, ...look }: Look & { balances: readonly CurrencyBalance[] }) {
  const { organizationId } = useOrganization();
  const [target, setTarget] = useConversionDisplayCurrency();
  const totals = useMemo(() => {
    const totalsOf = (amountOf: (balance: CurrencyBalance) => number) =>
      balances.map((balance) => ({ currency: balance.currency, total: amountOf(balance) }));
    return {
      total: totalsOf(({ balance }) => balance.total),
      paid: totalsOf(({ balance }) => balance.paid),
      periodTotal: totalsOf(({ period }) => period.total),
      periodPaid: totalsOf(({ period }) => period.paid),
    };
  }, [balances]);
  const asked = { organizationId, target, enabled: true };
  const total = useConvertCurrencyTotals({ ...asked, totals: totals.total });
  const paid = useConvertCurrencyTotals({ ...asked, totals: totals.paid });
  const periodTotal = useConvertCurrencyTotals({ ...asked, totals: totals.periodTotal });
  const periodPaid = useConvertCurrencyTotals({ ...asked, totals: totals.periodPaid });
  const converted = isPeriod ? [total, paid, periodTotal, periodPaid] : [total, paid];
  const open = balances.filter(
    ({ balance }) => getBalanceState(balance) === 'owing' || getBalanceState(balance) === 'overpaid',
  );
  const isAllOpenInTarget = open.every(({ currency }) => currency === target);
  return (
    <BalanceSummaryCard
      {...look}
      currency={target}
      balance={{ total: total.total, paid: paid.total }}
      period={isPeriod ? { total: periodTotal.total, paid: periodPaid.total } : undefined}
      // With only some amounts converted, the difference would look like a debt or an overpayment.
      isPending={converted.some(({ pendingConversions }) => pendingConversions > 0)}
      // With those that are settled: people add up the lines below a total.
      parts={isAllOpenInTarget ? [] : balances.map((part) => ({ ...part, period: isPeriod ? part.period : undefined }))}
      isNetInCurrency={isAllOpenInTarget}
      titleAccessory={
        <DisplayCurrencyMenu selectedCurrency={target} onChange={setTarget} testID={`${testID}-currency`} />
      }
      testID={testID}
    >
      <ConvertedCaption
        missingConversions={Math.max(...converted.map(({ missingConversions }) => missingConversions))}
        staleConversions={Math.max(...converted.map(({ staleConversions }) => staleConversions))}
        messages={CONVERSION_MESSAGES}
        testID={`${testID}-conversion`}
      />
    </BalanceSummaryCard>
  );
}

type Props = {
  balances: readonly CurrencyBalance[];
  labels: Required<BalanceLabels>;
  /** The period to which the amounts are filtered; without an `end` it lasts until today. */
  period: { end: string | null } | null;
  /** What counts as paid within the period, where that isn't what was paid then. */
  paidNote?: string;
  /** A menu at the end of the row of figures. */
  menu?: ReactNode;
  /** Whether the clinic is the one who pays. Then paid amounts are not green. */
  isPaidByClinic?: boolean;
  /** A further card beside the balance. */
  children?: ReactNode;
  testID: string;
};

/**
 * The total, paid and remaining amounts. Several currencies are converted into one. They are listed below, unless what
 * remains is all in that one.
 */
export function BalanceCards({
  balances: given,
  labels,
  period,
  paidNote,
  isPaidByClinic = false,
  menu,
  children,
  testID,
}: Props) {
  const rankOf = useCurrencyCardRank();
  const balances = useMemo(() => {
    const told = given.filter(hasAmounts);
    return [...(told.length > 0 ? told : given.slice(0, 1))].sort(
      (one, other) => rankOf(one.currency) - rankOf(other.currency),
    );
  }, [given, rankOf]);
  const shortDate = useShortDate();
  const isPeriod = period !== null;
  const end = period?.end ? shortDate(period.end) : undefined;
  const look = {
    labels: isPeriod ? periodBalanceLabels(labels, end) : labels,
    isPaidByClinic,
    paidNote: isPeriod ? paidNote : undefined,
    isSpread: !useIsMobile(),
    beside: children,
    testID,
  };
  const [first, ...others] = balances;
  if (!first) return children && <View className="px-edge py-2.5">{children}</View>;
  return (
    <View className="flex-row items-start py-2.5 ps-edge">
      {others.length > 0 ? (
        <ConvertedBalance {...look} balances={balances} isPeriod={isPeriod} />
      ) : (
        <BalanceSummaryCard
          {...look}
          currency={first.currency}
          balance={first.balance}
          period={isPeriod ? first.period : undefined}
        />
      )}
      {menu}
    </View>
  );
}
