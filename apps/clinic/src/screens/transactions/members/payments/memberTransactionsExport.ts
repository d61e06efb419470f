import type { ExportConfig } from '#/library/export/ExportConfig';
import { describeTreatmentTypes } from '#/screens/transactions/accounts/export/accountFilterDescribers';
import {
  ACCOUNT_PAYMENT_COLUMNS,
  accountPaymentDescribers,
} from '#/screens/transactions/accounts/payments/accountPaymentsExport';
import type { AccountPaymentQueryRow } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import type { MemberPageState, TRANSACTIONS_TAB_FILTER_KEYS } from '../memberPage';

type Filters = Pick<MemberPageState, (typeof TRANSACTIONS_TAB_FILTER_KEYS)[number]> & { search: string | null };

type Options = {
  locale: string;
  /** Whether the viewer may know what the treatment cost, which may be a colleague's by now. */
  readsPrice: (row: AccountPaymentQueryRow) => boolean;
};

export const memberTransactionsExportConfig = ({
  locale,
  readsPrice,
}: Options): ExportConfig<AccountPaymentQueryRow, Filters> => {
  const { patient_name, treatment_type_name, amount, currency, paid_at, notes, group_notes } = ACCOUNT_PAYMENT_COLUMNS;
  const { xPatients, ...describers } = accountPaymentDescribers(locale);
  return {
    title: 'معاملات العضو',
    filename: 'member-transactions',
    columns: {
      patient_name,
      treatment_type_name,
      amount,
      treatment_amount: {
        header: 'مبلغ المعالجة',
        type: 'number',
        accessor: (row) => (readsPrice(row) ? row.treatment_amount : null),
        width: 12,
      },
      currency,
      paid_at,
      treatment_profit_share: {
        header: 'نسبة الأرباح',
        type: 'number',
        accessor: (row) => (readsPrice(row) ? row.treatment_profit_share : null),
        width: 12,
      },
      notes,
      group_notes,
    },
    filterDescribers: { xPatients, xTypes: describeTreatmentTypes, ...describers },
  };
};
