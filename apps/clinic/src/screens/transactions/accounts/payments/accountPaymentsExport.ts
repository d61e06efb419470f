import type { ExportConfig, Totals } from '#/library/export/ExportConfig';
import { sumLine, TRANSACTION_EXPORT_COLUMNS } from '#/records/ledger/export/transactionExportColumns';
import { PATIENT_NAME_COLUMN } from '#/records/patients/namesakes/patientNameInFile';
import { treatmentFilterDescribers } from '#/records/treatments/list/treatmentExport';
import { describeCurrency, describeDayRange, describePatients } from '../export/accountFilterDescribers';
import type { AccountPayment } from './createBuildAccountPaymentsQuery';

const PAID_AT = 'تاريخ الدفع';

const { treatment_type_name, paid_at, notes, group_notes } = TRANSACTION_EXPORT_COLUMNS;

/** The columns that the exported files of labs and members share, beside the amounts. */
export const ACCOUNT_PAYMENT_COLUMNS = {
  patient_name: PATIENT_NAME_COLUMN,
  treatment_type_name,
  paid_at,
  notes,
  group_notes,
} satisfies ExportConfig<AccountPayment>['columns'];

/** The last line of the file: the sum of all payments. None during a search, for which the screen shows no totals. */
export const paidLines =
  (displayCurrency: string) =>
  ({ search }: { search: string | null }): Totals<AccountPayment> | undefined => {
    if (search) return undefined;
    const { add, lines } = sumLine(displayCurrency);
    return {
      add,
      lines: () => lines().map((net) => ({ ...net, patient_name: 'مجموع المدفوع', amount: -net.amount })),
    };
  };

export const accountPaymentDescribers = (locale: string) => ({
  xPatients: describePatients,
  xFrom: (day: Date) => describeDayRange(PAID_AT, day, null, locale),
  xTo: (day: Date) => describeDayRange(PAID_AT, null, day, locale),
  xCur: describeCurrency,
  search: treatmentFilterDescribers(locale).search,
});
