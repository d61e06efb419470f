/*
 * Shows what a patient's treatments cost, what was paid and what is left, with the patient's
 * credit beside it. One currency is shown as it is; several are converted into a chosen one for
 * the headline, and a second row lists each by itself. The rows arrive ready in `money`:
 * PatientBalanceCards picks the layout and the labels, and ConvertedBalance adds up costs and
 * payments separately before the card gets both.
 */
import { Children, Fragment, type ReactNode, useMemo } from 'react';
import { ScrollView, View } from 'react-native';
import { FilteredCaption } from '../../../../components/summary/FilteredCaption';
import { InlineAction } from '../../../../components/summary/InlineAction';
import { Text } from '../../../../components/Text';
import { TabSwipeLockArea } from '../../../../components/tabs/TabSwipeLockArea';
import { useIsMobile, useIsTouch } from '../../../../components/viewport';
import { useShortDate } from '../../../../library/locale/useShortDate';
import { useOrganization } from '../../../../library/user/organizationContext';
import { BalanceSummaryCard } from '../../../../records/ledger/patientBalance/BalanceSummaryCard';
import { periodBalanceLabels, periodHeadlineLabels } from '../../../../records/ledger/patientBalance/balanceLabels';
import type { PatientBalanceRow } from '../../../../records/ledger/patientBalance/createBuildPatientBalanceQuery';
import { ConvertedCaption } from '../../../../records/money/rates/convertedTotals/ConvertedCaption';
import { DisplayCurrencyMenu } from '../../../../records/money/rates/convertedTotals/DisplayCurrencyMenu';
import { useConversionDisplayCurrency } from '../../../../records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { useConvertCurrencyTotals } from '../../../../records/money/rates/convertedTotals/useConvertCurrencyTotals';
import { PatientCreditCard } from './PatientCreditCard';
import type { PatientMoney } from './usePatientMoney';

const LABELS = { total: 'الإجمالي', paid: 'المدفوع', remaining: 'المتبقي', overpaid: 'مدفوع زيادة' };
const CONVERSION_MESSAGES = {
  missing: 'تعذّر تحويل بعض العملات لعدم توفّر سعر العملة، وقد يكون الإجمالي غير دقيق',
  stale: 'استُخدمت في التحويل أسعار عملات قد تكون قديمة، وقد يكون الإجمالي غير دقيق',
};

/**
 * Without a period the second part is undefined and not a pair of zeros, which would mean a period
 * in which nothing happened. A row with a cost of 705 and 430 paid gives a balance of `{ total:
 * 705, paid: 430 }`.
 */
const amountsOf = (row: PatientBalanceRow, isPeriod: boolean) => ({
  balance: { total: row.total_cost, paid: row.total_paid },
  period: isPeriod ? { total: row.period_cost, paid: row.period_paid } : undefined,
});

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

type HeadlineProps = {
  /**
   * Two rows or more: a single one is shown by the caller in its own currency, without conversion.
   */
  balances: readonly PatientBalanceRow[];
  /** The end of the period, as it is written; null without a period. */
  end: string | undefined | null;
  isSpread: boolean;
};

/** All currencies as one, by today's rates. */
function ConvertedBalance({ balances, end, isSpread }: HeadlineProps) {
  const { organizationId } = useOrganization();
  const [currency, setCurrency] = useConversionDisplayCurrency();
  // Costs and payments must share the target, since the card sets one against the other.
  const asked = { organizationId, target: currency, enabled: true };
  const costs = useMemo(() => balances.map((row) => ({ currency: row.currency, total: row.total_cost })), [balances]);
  const payments = useMemo(
    () => balances.map((row) => ({ currency: row.currency, total: row.total_paid })),
    [balances],
  );
  // With 130 SYP_adjusted2026 to the dollar, costs of 100 USD and 13,000 SYP_adjusted2026 come to
  // 200 USD. If 40 USD were paid, 160 are left.
  const cost = useConvertCurrencyTotals({ ...asked, totals: costs });
  const paid = useConvertCurrencyTotals({ ...asked, totals: payments });
  // What is missing of a half would show as a debt, or as money paid too much.
  if (cost.pendingConversions + paid.pendingConversions > 0) return null;
  // The headline passes the balance alone, without amounts of the period. With a period, the
  // labels for what is left or overpaid are therefore replaced by those made for its end; without
  // one, the two extra labels are dropped.
  const { asOfRemaining, asOfOverpaid, ...labels } = periodHeadlineLabels(LABELS, end ?? undefined);
  // Both lists hold the same currencies, so the caption gets the larger count and not the sum: if
  // one currency has no rate, 1 and 1 stay 1, where adding would count it twice.
  return (
    <BalanceSummaryCard
      currency={currency}
      balance={{ total: cost.total, paid: paid.total }}
      labels={end === null ? labels : { ...labels, remaining: asOfRemaining, overpaid: asOfOverpaid }}
      isSpread={isSpread}
      titleAccessory={
        <DisplayCurrencyMenu selectedCurrency={currency} onChange={setCurrency} testID="patient-balance-currency" />
      }
      testID="patient-balance"
    >
      <ConvertedCaption
        missingConversions={Math.max(cost.missingConversions, paid.missingConversions)}
        staleConversions={Math.max(cost.staleConversions, paid.staleConversions)}
        messages={CONVERSION_MESSAGES}
        testID="patient-balance-conversion"
      />
    </BalanceSummaryCard>
  );
}

/** What a patient owes, has paid and has left. */
export function PatientBalanceCards({ money }: { money: PatientMoney }) {
  const { patientId, balances, credit, filters, clearFilters, readsOthers } = money;
  const isSpread = !useIsMobile();
  const shortDate = useShortDate();
  // A start or an end alone makes a period. Filters with neither still show the caption and the
  // button that clears them, but labels and amounts stay those without a period.
  const isPeriod = Boolean(filters?.startDate || filters?.endDate);
  // Undefined in two cases: without a period, and for a period that has a start but no end.
  // ConvertedBalance must tell them apart, so it is given null for the first.
  const end = filters?.endDate ? shortDate(filters.endDate) : undefined;
  const labels = isPeriod ? periodBalanceLabels(LABELS, end) : LABELS;
  // Undefined for no row as well as for several. With no row, the credit stands alone if there is
  // any; with several, the headline and the list below take over.
  const [only] = balances.length === 1 ? balances : [];
  // The currency serves as the key in the list, so `balances` may hold one row at most for each.
  // The sentence about the member's own treatments needs a balance to refer to, and is left out
  // without one.
  return (
    <View className="border-outline-200 py-0.5 md:border-b">
      {filters && (
        <View className="flex-row items-center gap-4 px-4 pt-2.5 pb-1">
          <FilteredCaption testID="patient-balance-filtered" />
          <InlineAction onPress={clearFilters} className="mt-0" testID="patient-balance-clear-filters">
            إزالة التصفية
          </InlineAction>
        </View>
      )}
      <CardRow>
        {only && (
          <BalanceSummaryCard
            {...amountsOf(only, isPeriod)}
            currency={only.currency}
            labels={labels}
            isSpread={isSpread}
            testID="patient-balance"
          />
        )}
        {balances.length > 1 && (
          <ConvertedBalance balances={balances} end={isPeriod ? end : null} isSpread={isSpread} />
        )}
        {credit && <PatientCreditCard patientId={patientId} state={credit} />}
      </CardRow>
      {balances.length > 1 && (
        <CardRow>
          {balances.map((row) => (
            <BalanceSummaryCard
              key={row.currency}
              {...amountsOf(row, isPeriod)}
              currency={row.currency}
              labels={labels}
              isSmall
              testID={`patient-balance-${row.currency}`}
            />
          ))}
        </CardRow>
      )}
      {!readsOthers && balances.length > 0 && (
        <Text className="px-4 pb-2 text-typography-500 text-xs">تشمل هذه المبالغ معالجاتك وحدها</Text>
      )}
    </View>
  );
}
