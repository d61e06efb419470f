/*
 * Describes the export of a lab's payments: its title, file name, columns and the wording of its
 * filters. It takes the columns and describers shared by account payments and adds what labs need,
 * the name of the work and the due date.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { AMOUNT_EXPORT_COLUMNS } from '#/records/ledger/export/transactionExportColumns';
import { describeServices } from '#/screens/transactions/accounts/export/accountFilterDescribers';
import {
  ACCOUNT_PAYMENT_COLUMNS,
  accountPaymentDescribers,
} from '#/screens/transactions/accounts/payments/accountPaymentsExport';
import type { AccountPayment } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import type { LabPageState, TRANSACTIONS_TAB_FILTER_KEYS } from '../labPage';

/**
 * Derived from the tab's own filter keys, so a key added there becomes part of this type too.
 */
type Filters = Pick<LabPageState, (typeof TRANSACTIONS_TAB_FILTER_KEYS)[number]> & { search: string | null };

export const labTransactionsExportConfig = (locale: string): ExportConfig<AccountPayment, Filters> => {
  // Picked one by one, because the lab's own columns have to stand between the shared ones.
  const { patient_name, treatment_type_name, paid_at, notes, group_notes } = ACCOUNT_PAYMENT_COLUMNS;
  // Split off so that xServices can be placed between the patients and the other describers.
  // Spreading them whole would put it before or after all of them.
  const { xPatients, ...describers } = accountPaymentDescribers(locale);
  return {
    title: 'معاملات المخبر',
    filename: 'lab-transactions',
    columns: {
      patient_name,
      treatment_type_name,
      lab_work_item_name: {
        header: 'العمل المخبري',
        // Work without a name gives an empty cell.
        accessor: ({ lab_work_item_name }) => lab_work_item_name ?? '',
        width: 20,
      },
      ...AMOUNT_EXPORT_COLUMNS,
      paid_at,
      due_at: { header: 'تاريخ الاستحقاق', type: 'date', accessor: ({ due_at }) => due_at, width: 12 },
      notes,
      group_notes,
    },
    filterDescribers: { xPatients, xServices: describeServices, ...describers },
  };
};
