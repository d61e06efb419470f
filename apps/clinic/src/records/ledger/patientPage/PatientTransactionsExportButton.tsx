import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useLocale } from '#/library/locale/LocaleProvider';
import { patientTransactionsExportConfig, patientTransactionsExportFilters } from '../export/patientTransactionsExport';
import { useFetchTransactions } from '../export/useFetchTransactions';
import type { TransactionSortKey } from '../list/transactionSorts';
import type { TransactionFilters } from '../transactionFilters';

type Props = {
  filters: TransactionFilters;
  searchText: string;
  sort: TransactionSortKey;
  displayCurrency: string;
};

/** Takes a patient's money out of the application, with what it was narrowed to. */
export function PatientTransactionsExportButton({ filters, searchText, sort, displayCurrency }: Props) {
  const { locale } = useLocale();
  const fetchRows = useFetchTransactions({ filters, searchText, sort });
  return (
    <ExportMenuButton
      config={patientTransactionsExportConfig(locale, displayCurrency)}
      filters={patientTransactionsExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      isEmpty={false}
    />
  );
}
