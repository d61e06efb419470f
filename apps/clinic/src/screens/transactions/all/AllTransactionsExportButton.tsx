import { ExportMenuButton } from '../../../components/export/ExportMenuButton';
import { useSystem } from '../../../library/data/liveQueries';
import { fetchAllDatabaseListRows } from '../../../library/export/fetchAllRows';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { useOrganization } from '../../../library/user/organizationContext';
import { allTransactionsExportConfig } from '../../../records/ledger/export/allTransactionsExport';
import { transactionExportFilters } from '../../../records/ledger/export/getTransactionFilterDescribers';
import { createBuildTransactionsListQuery } from '../../../records/ledger/list/createBuildTransactionsListQuery';
import { decodeTransactionRow } from '../../../records/ledger/list/transactionRows';
import type { TransactionSortKey } from '../../../records/ledger/list/transactionSorts';
import type { TransactionFilters } from '../../../records/ledger/transactionFilters';
import { useDefaultWalletNames } from '../../../records/money/wallets/useDefaultWalletNames';

type Props = { filters: TransactionFilters; searchText: string; sort: TransactionSortKey; isEmpty: boolean };

/** Takes the list out of the application, with what it was narrowed to. */
export function AllTransactionsExportButton({ filters, searchText, sort, isEmpty }: Props) {
  const system = useSystem();
  const { locale } = useLocale();
  const { organizationId } = useOrganization();
  const defaultWalletNames = useDefaultWalletNames();
  const fetchRows = async (signal: AbortSignal) => {
    const rows = await fetchAllDatabaseListRows({
      buildQuery: createBuildTransactionsListQuery(organizationId, filters, true, { sort }),
      filterText: searchText.trim(),
      db: system.db,
      dialect: system.dialect,
      dbHelpers: system.dbHelpers,
      signal,
    });
    return rows.map(decodeTransactionRow);
  };
  return (
    <ExportMenuButton
      config={allTransactionsExportConfig({ locale, defaultWalletNames })}
      filters={transactionExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      isEmpty={isEmpty}
    />
  );
}
