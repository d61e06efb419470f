/*
 * Connects a patient's filtered transactions to the export menu. The rows are fetched with the
 * filters after `forPatient`, while the configuration, the description of the filters and the
 * remarks get them as the user chose them. That way the file can say what was selected even where
 * the fetched rows follow adapted filters.
 */
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { readPatientName } from '#/records/patients/filters/patientNamesQueries';
import { CREDIT_READ_ABILITY } from '#/records/payments/credit/usePatientBalance';
import {
  forPatient,
  internalRemark,
  patientTransactionsExportConfig,
  patientTransactionsExportFilters,
} from '../export/patientTransactionsExport';
import { useFetchTransactions } from '../export/useFetchTransactions';
import { useMoneyRemark } from '../export/useMoneyRemark';
import type { TransactionSortKey } from '../list/transactionSorts';
import type { TransactionFilters } from '../transactionFilters';

type Props = {
  patientId: string;
  filters: TransactionFilters;
  searchText: string;
  sort: TransactionSortKey;
  displayCurrency: string;
};

/** Exports the filtered list of a patient's transactions, for the patient unless other types are chosen. */
export function PatientTransactionsExportButton({ patientId, filters, searchText, sort, displayCurrency }: Props) {
  const { locale } = useLocale();
  // Passed to the configuration, so that the file's content can depend on whether the member may
  // read credit.
  const readsCredit = useCan(CREDIT_READ_ABILITY).ok;
  const partRemark = useMoneyRemark(filters);
  // Search text and sort order come from the caller, so the file follows the list on screen.
  const fetchRows = useFetchTransactions({ filters: forPatient(filters), searchText, sort });
  return (
    <ExportMenuButton
      config={patientTransactionsExportConfig({ locale, displayCurrency, filters, readsCredit })}
      filters={patientTransactionsExportFilters(filters, searchText)}
      fetchRows={fetchRows}
      whose={readPatientName(patientId)}
      remarks={[...internalRemark(filters), ...partRemark]}
      isEmpty={false}
    />
  );
}
