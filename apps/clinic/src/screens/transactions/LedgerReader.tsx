import { useEffect } from 'react';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { useAllTransactionsListSort } from '#/records/ledger/list/useAllTransactionsListSort';
import { useTransactionsList } from '#/records/ledger/list/useTransactionsList';
import { useStartClinicTexts } from '#/records/ledger/rows/useClinicTexts';
import { EMPTY_TRANSACTION_FILTERS } from '#/records/ledger/transactionFilters';
import { isLedgerAimed$ } from './isLedgerAimed';

/**
 * Draws nothing: reads the first of the clinic's money while its tab is still being pressed. In a large clinic the first
 * reading takes many times as long as any later one.
 */
export default function LedgerReader() {
  // On a phone the tab opens with the wallets.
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
