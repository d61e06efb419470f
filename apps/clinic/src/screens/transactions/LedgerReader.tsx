import { useEffect } from 'react';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { useAllTransactionsListSort } from '#/records/ledger/list/useAllTransactionsListSort';
import { useTransactionsList } from '#/records/ledger/list/useTransactionsList';
import { useStartClinicTexts } from '#/records/ledger/rows/useClinicTexts';
import { EMPTY_TRANSACTION_FILTERS } from '#/records/ledger/transactionFilters';
import { isLedgerAimed$ } from './isLedgerAimed';

/**
 * Renders nothing: prefetches the first rows of the ledger as soon as a press on its tab begins. In a large clinic the
 * first reading takes many times as long as any later one.
 */
export default function LedgerReader() {
  // Narrow screens open the tab with the wallets, not with the ledger.
  return useTwoPanelLayoutSlots().length > 1 && <Reader />;
}

function Reader() {
  useStartClinicTexts();
  const { sort } = useAllTransactionsListSort(EMPTY_TRANSACTION_FILTERS);
  const { isLoading } = useTransactionsList({ filters: EMPTY_TRANSACTION_FILTERS, searchText: '', sort });
  useEffect(() => {
    if (!isLoading) isLedgerAimed$.set(false);
  }, [isLoading]);
  return null;
}
