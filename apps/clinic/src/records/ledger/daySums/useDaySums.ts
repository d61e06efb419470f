/*
 * Binds the shared hook for sums of days to the current clinic's ledger and the given filters.
 */
import { useOrganization } from '#/library/user/organizationContext';
import type { TransactionFilters } from '../transactionFilters';
import { createBuildDailyTransactionSumsQuery } from './createBuildDailyTransactionSumsQuery';
import { type SummedList, useSumsOfDays } from './useSumsOfDays';

/** The net totals of the days in a list of the clinic's money. */
export const useDaySums = ({ filters, ...list }: SummedList & { filters: TransactionFilters }) => {
  const { organizationId } = useOrganization();
  return useSumsOfDays({
    ...list,
    // The clinic and filters that this closure captures must also be in `keys`: the shared hook
    // doesn't rebuild its query when only the function changes.
    createBuildQuery: ({ displayCurrency, days }) =>
      createBuildDailyTransactionSumsQuery(organizationId, filters, displayCurrency, days),
    keys: [organizationId, filters],
  });
};
