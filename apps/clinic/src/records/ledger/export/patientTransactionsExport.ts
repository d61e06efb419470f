import { kindOfMoney } from '@quorvelane/domain/transactionKinds';
import type { ExportConfig, Totals } from '#/library/export/ExportConfig';
import { creditToShow } from '#/records/payments/credit/patientBalance';
import { hasIds } from '../ledgerSql';
import { amountAsPaid } from '../list/amountAsPaid';
import type { TransactionListRow } from '../list/TransactionListRow';
import { chosenTypes, type TransactionFilters, type TransactionType } from '../transactionFilters';
import {
  getTransactionFilterDescribers,
  type TransactionExportFilters,
  transactionExportFilters,
} from './getTransactionFilterDescribers';
import { kindColumn, sumLine, TRANSACTION_EXPORT_COLUMNS } from './transactionExportColumns';

type ExportFilters = Omit<TransactionExportFilters, 'patientProfileIds' | 'beneficiaryMemberIds'>;

/** The filters that a patient's page offers: none by patient or beneficiary. */
export const patientTransactionsExportFilters = (filters: TransactionFilters, searchText = ''): ExportFilters => {
  const { patientProfileIds: _, beneficiaryMemberIds: __, ...offered } = transactionExportFilters(filters, searchText);
  return offered;
};

/** What patients pay, get back, and have as credit. The rest is what the clinic pays for their treatments. */
const OF_PATIENTS: readonly TransactionType[] = ['income', 'credit'];

/**
 * The filters of the rows in the file. Files and printouts are handed to the patient: without a chosen type they have
 * only the patient's own money, though the page also lists what doctors and labs get of it.
 */
export const forPatient = (filters: TransactionFilters): TransactionFilters =>
  chosenTypes(filters) ? filters : { ...filters, transactionTypes: OF_PATIENTS };

const INTERNAL = 'كشف داخلي للعيادة، لا يُسلَّم للمريض: فيه ما تدفعه العيادة على معالجاته.';

/** Says in the head of the file that somebody chose to have the clinic's money in it. */
export const internalRemark = (filters: TransactionFilters): readonly string[] =>
  (chosenTypes(filters) ?? OF_PATIENTS).every((type) => OF_PATIENTS.includes(type)) ? [] : [INTERNAL];

type Options = {
  locale: string;
  displayCurrency: string;
  filters: TransactionFilters;
  /** Whether the member may read patients' credit. Without it, the device has no deposits. */
  readsCredit: boolean;
};

/** Counts credit when it is deposited, and not again when it is used. */
const isReceived = (kind: string | null) => {
  const money = kindOfMoney(kind);
  return money?.whose === 'patient' && money.credit !== -1;
};

/** What is left of the credit in the rows, a line for each currency. */
const creditLines = (): Totals<TransactionListRow> => {
  const credit: Record<string, number> = {};
  return {
    add: (row) => {
      const sign = kindOfMoney(row.kind)?.credit;
      // A deposit counts in its own currency, also where another was handed over. What was taken is in that of the credit.
      const { amount, currency } = sign === 1 ? row : amountAsPaid(row);
      if (row.paid_at && currency && sign) credit[currency] = (credit[currency] ?? 0) + sign * (amount ?? 0);
    },
    lines: () => creditToShow(credit).map(([currency, amount]) => ({ kind: 'رصيد المريض المتبقّي', amount, currency })),
  };
};

export const patientTransactionsExportConfig = ({
  locale,
  displayCurrency,
  filters,
  readsCredit,
}: Options): ExportConfig<TransactionListRow, ExportFilters> => {
  const { patientProfileIds: _, beneficiaryMemberIds: __, ...describers } = getTransactionFilterDescribers(locale);
  const { treatment_type_name, kind: ___, ...others } = TRANSACTION_EXPORT_COLUMNS;
  const isInternal = internalRemark(filters).length > 0;
  const isOfTreatments =
    filters.treatmentId !== null || hasIds(filters.treatmentTypeIds) || hasIds(filters.treatmentStatuses);
  // Credit belongs to no treatment: lists of only some treatments have the payments with it, but no deposits.
  const countsDeposits =
    !isInternal && readsCredit && !isOfTreatments && (chosenTypes(filters) ?? OF_PATIENTS).includes('credit');
  const isWholeCredit = countsDeposits && !hasIds(filters.transactionTypes) && !filters.startDate;
  return {
    title: 'معاملات المريض المالية',
    filename: 'patient-transactions',
    columns: { treatment_type_name, kind: kindColumn(countsDeposits), ...others },
    closingLines: ({ search }) => {
      // The screen shows no totals during a search.
      if (search) return undefined;
      if (isInternal) return sumLine(displayCurrency);
      const sum = { title: 'مجموع ما دفعه المريض', ...(countsDeposits && { isCounted: isReceived }) };
      const parts = [...(isWholeCredit ? [creditLines()] : []), sumLine(displayCurrency, sum)];
      return {
        add: (row) => {
          for (const part of parts) part.add(row);
        },
        lines: () => parts.flatMap((part) => part.lines()),
      };
    },
    filterDescribers: describers,
  };
};
