import { createPersistedSortStore } from '#/library/lists/sorting/createPersistedSortStore';
import type { TransactionFilters } from '../transactionFilters';
import { getTransactionSortScopeKey, TRANSACTION_SORT_KEYS } from './transactionSorts';

const allTransactionsListSortStore = createPersistedSortStore('transactions.allListSortOrders.v1');

/** The order of the clinic's ledger. It is remembered separately for each combination of filters. */
export const useAllTransactionsListSort = (filters: TransactionFilters) =>
  allTransactionsListSortStore.useSort(getTransactionSortScopeKey(filters), TRANSACTION_SORT_KEYS);
