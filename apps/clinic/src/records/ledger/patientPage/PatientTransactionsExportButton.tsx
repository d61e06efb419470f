import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useLocale } from '#/library/locale/LocaleProvider';
import { readPatientName } from '#/records/patients/filters/patientNamesQueries';
import { patientTransactionsExportConfig, patientTransactionsExportFilters } from '../export/patientTransactionsExport';
import { useFetchTransactions } from '../export/useFetchTransactions';
import type { TransactionSortKey } from '../list/transactionSorts';
import type { TransactionFilters } from '../transactionFilters';

type Props = {
  patientId: string;
  filters: TransactionFilters;
  searchText: string;
  sort: TransactionSortKey;
  displayCurrency: string;
};

/** Exports the filtered list of a patient's transactions. */
export function PatientTransactionsExportButton({ patientId, filters, searchText, sort, displayCurrency }: Props) {
  const { locale } = useLocale();
  const fetchRows = useFetchTransactions({ filters, searchText, sort });
  return (
    <ExportMenuButton
      config={patientTransactionsExportConfig(locale, displayCurrency)}
      filters={patientTransactionsExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      whose={readPatientName(patientId)}
      isEmpty={false}
    />
  );
}
