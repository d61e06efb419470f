import { getSortScopeKey } from '#/library/lists/sorting/sortSelections';
import type { TransactionFilters } from '../transactionFilters';

/** The first is the usual one. */
export const TRANSACTION_SORT_KEYS = ['recentlyPaid', 'oldestPaid', 'recentlyRecorded'] as const;
export type TransactionSortKey = (typeof TRANSACTION_SORT_KEYS)[number];

export const TRANSACTION_SORT_LABELS: Readonly<Record<TransactionSortKey, string>> = {
  recentlyPaid: 'الأحدث دفعًا أولًا',
  oldestPaid: 'الأقدم دفعًا أولًا',
  recentlyRecorded: 'الأحدث تسجيلًا أولًا',
};

/** Only then do the rows of a day lie together. */
export const isDayGroupedSort = (sort: TransactionSortKey) => sort !== 'recentlyRecorded';

/** An order is remembered for just these filters. */
export const getTransactionSortScopeKey = (filters: TransactionFilters) => getSortScopeKey(filters);
