import type { ExportConfig } from '#/library/export/ExportConfig';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { TransactionFilters } from '../transactionFilters';
import {
  getTransactionFilterDescribers,
  type TransactionExportFilters,
  transactionExportFilters,
} from './getTransactionFilterDescribers';
import { netLine, TRANSACTION_EXPORT_COLUMNS } from './transactionExportColumns';

type ExportFilters = Omit<TransactionExportFilters, 'patientProfileIds' | 'beneficiaryMemberIds'>;

/** The filters that a patient's page offers: none by patient or beneficiary. */
export const patientTransactionsExportFilters = (filters: TransactionFilters, searchText = ''): ExportFilters => {
  const { patientProfileIds: _, beneficiaryMemberIds: __, ...offered } = transactionExportFilters(filters, searchText);
  return offered;
};

export const patientTransactionsExportConfig = (
  locale: string,
  displayCurrency: string,
): ExportConfig<TransactionListRow, ExportFilters> => {
  const { patientProfileIds: _, beneficiaryMemberIds: __, ...describers } = getTransactionFilterDescribers(locale);
  const { treatment_type_name, kind, ...others } = TRANSACTION_EXPORT_COLUMNS;
  return {
    title: 'معاملات المريض المالية',
    filename: 'patient-transactions',
    columns: { treatment_type_name, kind, ...others },
    closingLine: netLine(displayCurrency),
    filterDescribers: describers,
  };
};
