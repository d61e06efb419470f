import { useMemo } from 'react';
import type { BuildFilteredQuery, ListQuery } from '#/library/lists/paging/ListQuery';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { TransactionListRow } from './TransactionListRow';
import { decodeTransactionRow, type TransactionQueryRow } from './transactionRows';

/** The tables on which the list depends, with any filter. */
const TRANSACTIONS_LIST_TABLES = [
  'transactions',
  'transaction_other_currency_amounts',
  'payment_groups',
  'treatments',
  'patient_profiles',
  'treatment_type_organization_customizations',
  'lab_work_items',
  'wallets',
  'expense_categories',
] as const;

/** Memoized by row, so that an unchanged row stays the same object and doesn't render again. */
const decoded = new WeakMap<object, TransactionListRow>();
const decode = (row: TransactionQueryRow) => {
  const known = decoded.get(row) ?? decodeTransactionRow(row);
  decoded.set(row, known);
  return known;
};

type Options = {
  buildQuery: (...system: Parameters<BuildFilteredQuery<TransactionQueryRow>>) => ListQuery<TransactionQueryRow>;
  /** What the query depends on, besides the search text. */
  keys: readonly unknown[];
  searchText: string;
  /** The query's name in performance measurements. */
  name: string;
};

/** A list of money, loaded page by page and kept up to date. */
export const useMoneyRows = ({ buildQuery, keys, searchText, name }: Options) => {
  // The days of the filters begin with local midnight.
  const { timeZone } = useLocale();
  const { items, serializedKey, ...list } = usePaginatedSearchTable({
    table: 'transactions',
    filterText: searchText,
    hasOwnSearch: true,
    keys: [...keys, timeZone],
    buildQuery: (db, dialect, dbHelpers) => buildQuery(db, dialect, dbHelpers, searchText),
    watchedTables: TRANSACTIONS_LIST_TABLES,
    name,
  });
  return {
    rows: useMemo(() => items.map(decode), [items]),
    /** Identifies the filters and order of the returned rows. */
    listKey: serializedKey,
    searchTerm: list.searchTerm,
    isLoading: list.isLoading,
    isRefreshing: list.isRefreshing,
    error: list.error,
    fetchNextPage: list.fetchNextPage,
    reload: list.reload,
  };
};
