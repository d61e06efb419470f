import { useMemo } from 'react';
import { usePaginatedSearchTable } from '../../../library/lists/paging/usePaginatedSearchTable';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { useOrganization } from '../../../library/user/organizationContext';
import type { TransactionFilters } from '../transactionFilters';
import { createBuildTransactionsListQuery } from './createBuildTransactionsListQuery';
import type { TransactionListRow } from './TransactionListRow';
import { decodeTransactionRow, type TransactionQueryRow } from './transactionRows';
import type { TransactionSortKey } from './transactionSorts';

/** What the list depends on, under whatever filter. */
const TRANSACTIONS_LIST_TABLES = [
  'transactions',
  'transaction_other_currency_amounts',
  'payment_groups',
  'treatments',
  'patient_profiles',
  'treatment_type_organization_customizations',
  'wallets',
  'expense_categories',
] as const;

/** A row that has not changed stays the same object, so that it is not drawn again. */
const decoded = new WeakMap<object, TransactionListRow>();
const decode = (row: TransactionQueryRow) => {
  const known = decoded.get(row) ?? decodeTransactionRow(row);
  decoded.set(row, known);
  return known;
};

type Options = { filters: TransactionFilters; searchText: string; sort: TransactionSortKey };

/** The clinic's money, a page at a time, and up to date while it is seen. What is only due comes first. */
export const useTransactionsList = ({ filters, searchText, sort }: Options) => {
  const { organizationId } = useOrganization();
  // The days of the filters begin with the device's own midnight.
  const { timeZone } = useLocale();
  const build = createBuildTransactionsListQuery(organizationId, filters, true, { sort });
  const { items, serializedKey, ...list } = usePaginatedSearchTable({
    table: 'transactions',
    filterText: searchText,
    hasOwnSearch: true,
    keys: [organizationId, filters, sort, timeZone],
    buildQuery: (db, dialect, dbHelpers) => build(db, dialect, dbHelpers, searchText),
    watchedTables: TRANSACTIONS_LIST_TABLES,
    name: 'transactions:list',
  });
  return {
    rows: useMemo(() => items.map(decode), [items]),
    /** Names what narrows and sorts the rows that are given. */
    listKey: serializedKey,
    searchTerm: list.searchTerm,
    isLoading: list.isLoading,
    isRefreshing: list.isRefreshing,
    error: list.error,
    fetchNextPage: list.fetchNextPage,
    reload: list.reload,
  };
};
