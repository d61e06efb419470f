/*
 * Binds organization, filters, sort order and home country into a query builder and leaves paging,
 * search and decoding to `useMoneyRows`.
 */
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import type { TransactionFilters } from '../transactionFilters';
import { createBuildTransactionsListQuery } from './createBuildTransactionsListQuery';
import type { TransactionSortKey } from './transactionSorts';
import { useMoneyRows } from './useMoneyRows';

type Options = { filters: TransactionFilters; searchText: string; sort: TransactionSortKey };

/** The clinic's transactions, unpaid ones first. */
export const useTransactionsList = ({ filters, searchText, sort }: Options) => {
  const { organizationId } = useOrganization();
  const country = useHomeCountry();
  // `keys` repeats each variable bound into the builder, so a further one must be added in both
  // places. `useMoneyRows` itself supplies the search text and time zone.
  return useMoneyRows({
    buildQuery: createBuildTransactionsListQuery(organizationId, filters, true, { sort, country }),
    keys: [organizationId, filters, sort, country],
    searchText,
    name: 'transactions:list',
  });
};
