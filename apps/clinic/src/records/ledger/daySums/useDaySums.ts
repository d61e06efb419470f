import { useOrganization } from '#/library/user/organizationContext';
import type { TransactionFilters } from '../transactionFilters';
import { createBuildDailyTransactionSumsQuery } from './createBuildDailyTransactionSumsQuery';
import { type SummedList, useSumsOfDays } from './useSumsOfDays';

/** What each day of the clinic's money brought in. */
export const useDaySums = ({ filters, ...list }: SummedList & { filters: TransactionFilters }) => {
  const { organizationId } = useOrganization();
  return useSumsOfDays({
    ...list,
    createBuildQuery: ({ displayCurrency, days }) =>
      createBuildDailyTransactionSumsQuery(organizationId, filters, displayCurrency, days),
    keys: [organizationId, filters],
  });
};
