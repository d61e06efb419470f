import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { FilteredCaption } from '#/components/summary/FilteredCaption';
import { useIsMobile } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { BalanceCards } from '#/records/ledger/patientBalance/BalanceCards';
import type { DayRange } from '#/utils/dayRange';
import type { PaidBasis } from './usePaidBasis';

type Props = Pick<ComponentProps<typeof BalanceCards>, 'balances' | 'labels' | 'menu'> & {
  /** The days by which the payments are filtered. */
  dates: DayRange | undefined;
  isFiltered: boolean;
  paidBasis: PaidBasis;
};

/** What the clinic owes somebody, has paid, and has left to pay. */
export function AccountBalanceCards({ dates, isFiltered, paidBasis, menu, ...cards }: Props) {
  // During the first sync, a part of the money would look like a debt, or like an overpayment.
  const { isFirstSyncCompleted } = useSystemStatus();
  const isMobile = useIsMobile();
  if (!isFirstSyncCompleted || cards.balances.length === 0) return null;
  const filteredCaption = isFiltered && <FilteredCaption testID="account-balance-filtered" />;
  return (
    <View className="border-outline-200 py-0.5 md:border-b">
      {isMobile && filteredCaption && <View className="flex-row px-edge pt-2.5 pb-1">{filteredCaption}</View>}
      <BalanceCards
        {...cards}
        menu={
          <View className="flex-row items-center">
            {/* Has no line of its own on wide screens: that would push away the pill that was just pressed. */}
            {!isMobile && filteredCaption && <View className="me-4">{filteredCaption}</View>}
            {menu}
          </View>
        }
        period={dates?.from || dates?.to ? { end: dates.to?.toISOString() ?? null } : null}
        paidNote={paidBasis === 'work' ? 'عن المستحق فيها، ولو سُدّد خارجها' : undefined}
        isPaidByClinic
        testID="account-balance"
      />
    </View>
  );
}
