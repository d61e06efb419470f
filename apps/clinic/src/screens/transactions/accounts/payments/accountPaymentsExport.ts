import type { ExportConfig } from '#/library/export/ExportConfig';
import { TRANSACTION_EXPORT_COLUMNS } from '#/records/ledger/export/transactionExportColumns';
import { treatmentFilterDescribers } from '#/records/treatments/list/treatmentExport';
import { getFullName } from '#/utils/getFullName';
import { describeCurrency, describeDayRange, describePatients } from '../export/accountFilterDescribers';
import type { AccountPaymentQueryRow } from './createBuildAccountPaymentsQuery';

const PAID_AT = 'تاريخ الدفع';

/** What the files of labs and members have in common; amounts are those that pay for the work, in its currency. */
export const ACCOUNT_PAYMENT_COLUMNS = {
  patient_name: {
    header: 'المريض',
    accessor: (row) => getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name }),
    width: 20,
  },
  treatment_type_name: TRANSACTION_EXPORT_COLUMNS.treatment_type_name,
  amount: { header: 'المبلغ', type: 'number', accessor: ({ amount }) => amount, width: 12 },
  currency: { header: 'العملة', type: 'currencyName', accessor: ({ currency }) => currency, width: 8 },
  paid_at: TRANSACTION_EXPORT_COLUMNS.paid_at,
  notes: TRANSACTION_EXPORT_COLUMNS.notes,
  group_notes: TRANSACTION_EXPORT_COLUMNS.group_notes,
} satisfies ExportConfig<AccountPaymentQueryRow>['columns'];

export const accountPaymentDescribers = (locale: string) => ({
  xPatients: describePatients,
  xFrom: (day: Date) => describeDayRange(PAID_AT, day, null, locale),
  xTo: (day: Date) => describeDayRange(PAID_AT, null, day, locale),
  xCur: describeCurrency,
  search: treatmentFilterDescribers(locale).search,
});
