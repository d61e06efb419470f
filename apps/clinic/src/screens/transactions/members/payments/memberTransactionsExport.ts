/*
 * Configures the export of a member's payouts by taking the shared payment columns and filter
 * describers and adding three columns about the treatment. Those three ask `readsPrice` for every
 * row and give null where it refuses, while the payment's own columns stay filled.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { AMOUNT_EXPORT_COLUMNS } from '#/records/ledger/export/transactionExportColumns';
import { describeTreatmentTypes } from '#/screens/transactions/accounts/export/accountFilterDescribers';
import {
  ACCOUNT_PAYMENT_COLUMNS,
  accountPaymentDescribers,
} from '#/screens/transactions/accounts/payments/accountPaymentsExport';
import type { AccountPayment } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import type { MemberPageState, TRANSACTIONS_TAB_FILTER_KEYS } from '../memberPage';

/**
 * Derived from the tab's filter keys, so that a key added there is also part of the export's
 * filters.
 */
type Filters = Pick<MemberPageState, (typeof TRANSACTIONS_TAB_FILTER_KEYS)[number]> & { search: string | null };

type Options = {
  locale: string;
  /** Whether the viewer may know the treatment's price: the treatment may be a colleague's by now. */
  readsPrice: (row: AccountPayment) => boolean;
};

export const memberTransactionsExportConfig = ({
  locale,
  readsPrice,
}: Options): ExportConfig<AccountPayment, Filters> => {
  const { patient_name, treatment_type_name, paid_at, notes, group_notes } = ACCOUNT_PAYMENT_COLUMNS;
  // Taken out so that the services can be described right after the patients, ahead of the
  // remaining filters.
  const { xPatients, ...describers } = accountPaymentDescribers(locale);
  return {
    title: 'معاملات العضو',
    filename: 'member-transactions',
    columns: {
      patient_name,
      treatment_type_name,
      ...AMOUNT_EXPORT_COLUMNS,
      treatment_amount: {
        header: 'مبلغ المعالجة',
        type: 'currency',
        // Asked for each row, as one export can mix treatments whose price the viewer may know
        // with others: 500 for one, null for the next.
        accessor: (row) => (readsPrice(row) ? row.treatment_amount : null),
        width: 12,
      },
      treatment_currency: {
        header: 'عملة المعالجة',
        type: 'currencyName',
        accessor: (row) => (readsPrice(row) ? row.treatment_currency : null),
        width: 12,
      },
      paid_at,
      treatment_profit_share: {
        header: 'نسبة الأرباح',
        type: 'share',
        // Hidden together with the price, because the share is a term of the same treatment.
        accessor: (row) => (readsPrice(row) ? row.treatment_profit_share : null),
        width: 12,
      },
      notes,
      group_notes,
    },
    filterDescribers: { xPatients, xTypes: describeTreatmentTypes, ...describers },
  };
};
