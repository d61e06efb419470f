import { Children, Fragment, type ReactNode, useMemo } from 'react';
import { ScrollView, View } from 'react-native';
import { TabSwipeLockArea } from '../../../components/tabs/TabSwipeLockArea';
import { useIsMobile, useIsTouch } from '../../../components/viewport';
import { useShortDate } from '../../../library/locale/useShortDate';
import { useOrganization } from '../../../library/user/organizationContext';
import { ConvertedCaption } from '../../money/rates/convertedTotals/ConvertedCaption';
import { DisplayCurrencyMenu } from '../../money/rates/convertedTotals/DisplayCurrencyMenu';
import { useConversionDisplayCurrency } from '../../money/rates/convertedTotals/useConversionDisplayCurrency';
import { useConvertCurrencyTotals } from '../../money/rates/convertedTotals/useConvertCurrencyTotals';
import { useCurrencyCardRank } from '../../money/rates/convertedTotals/viewCurrencies';
import { BalanceSummaryCard } from './BalanceSummaryCard';
import { type BalanceLabels, periodBalanceLabels } from './balanceLabels';
import { type BalanceAmounts, getBalanceState } from './balanceState';

const CONVERSION_MESSAGES = {
  missing: 'تعذّر تحويل بعض العملات لعدم توفّر سعر العملة، وقد يكون الإجمالي غير دقيق',
  stale: 'استُخدمت في التحويل أسعار عملات قد تكون قديمة، وقد يكون الإجمالي غير دقيق',
};

/** In one currency: all up to the end of a period, and what fell due and was paid within it. */
export type CurrencyBalance = { currency: string; balance: BalanceAmounts; period: BalanceAmounts };

const hasAmounts = ({ balance, period }: CurrencyBalance) =>
  [balance, period].some((amounts) => getBalanceState(amounts) !== 'empty');

/**
 * Free figures in a row, parted by lines; what finds no room is pushed into view, by a mouse with the bar below. The
 * space above them is the row's own: a finger may miss the control in a title by that much.
 */
const CardRow = ({ children }: { children: ReactNode }) => (
  <TabSwipeLockArea>
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={!useIsTouch()}
      keyboardShouldPersistTaps="handled"
      contentContainerClassName="min-w-full gap-4 px-4 py-2.5"
    >
      {Children.toArray(children).map((card, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line goes with its place
        <Fragment key={index}>
          {index > 0 && <View className="w-px bg-outline-200" />}
          {card}
        </Fragment>
      ))}
    </ScrollView>
  </TabSwipeLockArea>
);

type Look = {
  labels: Required<BalanceLabels>;
  isPeriod: boolean;
  isSpread: boolean;
  isPaidByClinic: boolean;
  testID: string;
};

/** All currencies as one, by today's rates. */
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
  // What is missing of a half would show as a debt, or as money paid too much.
  if (converted.some(({ pendingConversions }) => pendingConversions > 0)) return null;
  return (
    <BalanceSummaryCard
      {...look}
      currency={target}
      balance={{ total: total.total, paid: paid.total }}
      period={isPeriod ? { total: periodTotal.total, paid: periodPaid.total } : undefined}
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
  /** The days to which the amounts are narrowed; without a last one they go on until today. */
  period: { end: string | null } | null;
  /** What changes the figures, at the end of their row. */
  menu?: ReactNode;
  /** What the clinic itself has paid is no gain, and not shown as one. */
  isPaidByClinic?: boolean;
  /** Beside the balance. */
  children?: ReactNode;
  testID: string;
};

/** What is owed, was paid and is left: in one currency, or as a headline with each of them below. */
export function BalanceCards({
  balances: given,
  labels,
  period,
  isPaidByClinic = false,
  menu,
  children,
  testID,
}: Props) {
  const isSpread = !useIsMobile();
  const rankOf = useCurrencyCardRank();
  const balances = useMemo(() => {
    const told = given.filter(hasAmounts);
    return (told.length > 0 ? told : given.slice(0, 1)).toSorted(
      (one, other) => rankOf(one.currency) - rankOf(other.currency),
    );
  }, [given, rankOf]);
  const shortDate = useShortDate();
  const isPeriod = period !== null;
  const end = period?.end ? shortDate(period.end) : undefined;
  const look = { labels: isPeriod ? periodBalanceLabels(labels, end) : labels, isPaidByClinic };
  const cardOf = ({ currency, balance, period: within }: CurrencyBalance) => ({
    ...look,
    currency,
    balance,
    period: isPeriod ? within : undefined,
  });
  const [only] = balances.length === 1 ? balances : [];
  return (
    <>
      {(balances.length > 0 || children) && (
        <View className="flex-row items-center">
          <View className="min-w-0 flex-1">
            <CardRow>
              {only && <BalanceSummaryCard {...cardOf(only)} isSpread={isSpread} testID={testID} />}
              {balances.length > 1 && <ConvertedBalance {...{ ...look, balances, isPeriod, isSpread, testID }} />}
              {children}
            </CardRow>
          </View>
          {balances.length > 0 && menu}
        </View>
      )}
      {balances.length > 1 && (
        <CardRow>
          {balances.map((balance) => (
            <BalanceSummaryCard
              key={balance.currency}
              {...cardOf(balance)}
              isSmall
              testID={`${testID}-${balance.currency}`}
            />
          ))}
        </CardRow>
      )}
    </>
  );
}
