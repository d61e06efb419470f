import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { FilteredCaption } from '../../../../components/summary/FilteredCaption';
import { useIsMobile } from '../../../../components/viewport';
import { useSystemStatus } from '../../../../library/data/liveQueries';
import { BalanceCards } from '../../../../records/ledger/patientBalance/BalanceCards';
import type { DayRange } from '../../../../utils/dayRange';

type Props = Pick<ComponentProps<typeof BalanceCards>, 'balances' | 'labels' | 'menu'> & {
  /** The days within which payments are asked for. */
  dates: DayRange | undefined;
  isFiltered: boolean;
  /** Changes how the figures come about. */
  basisLink: ReactNode;
};

/** What the clinic owes somebody, has paid, and has left to pay. */
export function AccountBalanceCards({ dates, isFiltered, basisLink, menu, ...cards }: Props) {
  // Part of the money would show as a debt, or as money paid too much.
  const { isFirstSyncCompleted } = useSystemStatus();
  const isMobile = useIsMobile();
  if (!isFirstSyncCompleted || cards.balances.length === 0) return null;
  // Where there is room, it takes no line of its own: that would push away the pill that was just pressed.
  const filteredCaption = isFiltered && (
    <View className="flex-row px-4 pt-2.5 pb-1 md:py-0 md:ps-0">
      <FilteredCaption testID="account-balance-filtered" />
    </View>
  );
  return (
    <View className="border-outline-200 py-0.5 md:border-b">
      {isMobile && filteredCaption}
      <BalanceCards
        {...cards}
        menu={
          <View className="max-w-24 items-end md:max-w-none xl:flex-row xl:items-center">
            {!isMobile && filteredCaption}
            {basisLink}
            {menu}
          </View>
        }
        period={dates?.from || dates?.to ? { end: dates.to?.toISOString() ?? null } : null}
        isPaidByClinic
        testID="account-balance"
      />
    </View>
  );
}
