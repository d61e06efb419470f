import Share from 'lucide-react-native/icons/share';
import { ExportMenuButton } from '../../../components/export/ExportMenuButton';
import { useSystem } from '../../../library/data/liveQueries';
import { fetchAllDatabaseListRows } from '../../../library/export/fetchAllRows';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { useOrganization } from '../../../library/user/organizationContext';
import { patientTransactionsExportConfig, patientTransactionsExportFilters } from '../export/patientTransactionsExport';
import { createBuildTransactionsListQuery } from '../list/createBuildTransactionsListQuery';
import { decodeTransactionRow } from '../list/transactionRows';
import type { TransactionSortKey } from '../list/transactionSorts';
import type { TransactionFilters } from '../transactionFilters';

type Props = {
  filters: TransactionFilters;
  searchText: string;
  sort: TransactionSortKey;
  /** Whether there is room for its frame. */
  isWide: boolean;
};

/** Takes a patient's money out of the application, with what it was narrowed to. */
export function PatientTransactionsExportButton({ filters, searchText, sort, isWide }: Props) {
  const { db, dialect, dbHelpers } = useSystem();
  const { locale } = useLocale();
  const { organizationId } = useOrganization();
  const fetchRows = async (signal: AbortSignal) => {
    const buildQuery = createBuildTransactionsListQuery(organizationId, filters, true, { sort });
    const filterText = searchText.trim();
    const rows = await fetchAllDatabaseListRows({ buildQuery, filterText, db, dialect, dbHelpers, signal });
    return rows.map(decodeTransactionRow);
  };
  return (
    <ExportMenuButton
      config={patientTransactionsExportConfig(locale)}
      filters={patientTransactionsExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      isEmpty={false}
      variant={isWide ? 'outline' : 'link'}
      iconComponent={Share}
      textClassName="sr-only"
      className={isWide ? undefined : 'size-11'}
    />
  );
}
