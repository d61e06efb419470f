/*
 * Draws the export menu for the ledger as it is currently filtered, searched and sorted. The
 * filters go several ways: to the fetcher of the rows, to the config, to the remarks and to the
 * descriptions that name them in the export. The component keeps no state of its own; hooks add
 * the locale, the wallet names and the clinic's setting for credits.
 */
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { allTransactionsExportConfig } from '#/records/ledger/export/allTransactionsExport';
import { transactionExportFilters } from '#/records/ledger/export/getTransactionFilterDescribers';
import { useFetchTransactions } from '#/records/ledger/export/useFetchTransactions';
import { useMoneyRemark } from '#/records/ledger/export/useMoneyRemark';
import type { TransactionSortKey } from '#/records/ledger/list/transactionSorts';
import type { TransactionFilters } from '#/records/ledger/transactionFilters';
import { useDefaultWalletNames } from '#/records/money/wallets/useDefaultWalletNames';
import { useWalletIncludeCredits } from '#/records/money/walletTotals/useWalletIncludeCredits';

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
  // Undefined means that the answer isn't there yet. The menu is then told that it is empty, so
  // the `false` in the config isn't taken for the clinic's real setting.
  const includeCredits = useWalletIncludeCredits(useOrganization().organizationId);
  const remarks = useMoneyRemark(filters);
  const fetchRows = useFetchTransactions({ filters, searchText, sort });
  return (
    <ExportMenuButton
      config={allTransactionsExportConfig({
        locale,
        defaultWalletNames,
        displayCurrency,
        includeCredits: includeCredits ?? false,
        filters,
      })}
      filters={transactionExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      remarks={remarks}
      isEmpty={isEmpty || includeCredits === undefined}
    />
  );
}
