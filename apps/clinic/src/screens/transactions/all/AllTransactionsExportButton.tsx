import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useLocale } from '#/library/locale/LocaleProvider';
import { allTransactionsExportConfig } from '#/records/ledger/export/allTransactionsExport';
import { transactionExportFilters } from '#/records/ledger/export/getTransactionFilterDescribers';
import { useFetchTransactions } from '#/records/ledger/export/useFetchTransactions';
import type { TransactionSortKey } from '#/records/ledger/list/transactionSorts';
import type { TransactionFilters } from '#/records/ledger/transactionFilters';
import { useDefaultWalletNames } from '#/records/money/wallets/useDefaultWalletNames';

type Props = {
  filters: TransactionFilters;
  searchText: string;
  sort: TransactionSortKey;
  displayCurrency: string;
  isEmpty: boolean;
};

/** Exports the filtered list, together with the names of its filters. */
export function AllTransactionsExportButton({ filters, searchText, sort, displayCurrency, isEmpty }: Props) {
  const { locale } = useLocale();
  const defaultWalletNames = useDefaultWalletNames();
  const fetchRows = useFetchTransactions({ filters, searchText, sort });
  return (
    <ExportMenuButton
      config={allTransactionsExportConfig({ locale, defaultWalletNames, displayCurrency })}
      filters={transactionExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      isEmpty={isEmpty}
    />
  );
}
