import { getSortScopeKey } from '#/library/lists/sorting/sortSelections';
import type { TransactionFilters } from '../transactionFilters';

/** The first is the default. */
export const TRANSACTION_SORT_KEYS = ['recentlyPaid', 'oldestPaid', 'recentlyRecorded'] as const;
export type TransactionSortKey = (typeof TRANSACTION_SORT_KEYS)[number];

export const TRANSACTION_SORT_LABELS: Readonly<Record<TransactionSortKey, string>> = {
  recentlyPaid: 'الأحدث دفعًا أولًا',
  oldestPaid: 'الأقدم دفعًا أولًا',
  recentlyRecorded: 'الأحدث تسجيلًا أولًا',
};

/** Whether the rows of a day are next to each other, so that they can have a heading. */
export const isDayGroupedSort = (sort: TransactionSortKey) => sort !== 'recentlyRecorded';

/** The key under which the order is remembered, for each combination of filters. */
export const getTransactionSortScopeKey = (filters: TransactionFilters) => getSortScopeKey(filters);
