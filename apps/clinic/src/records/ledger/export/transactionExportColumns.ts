import { roundToCents } from '@quorvelane/domain/currencies';
import {
  isKnownTransactionKind,
  isOfKind,
  NEGATIVE_AMOUNT_KINDS,
  type TransactionKind,
} from '@quorvelane/domain/transactionKinds';
import type { ExportConfig, Totals } from '#/library/export/ExportConfig';
import { leftOutWarning } from '../daySums/leftOutWarning';
import { netOfRows } from '../daySums/netOfRows';
import { isSummedKind } from '../daySums/sumsOfDays';
import { amountAsPaid } from '../list/amountAsPaid';
import type { TransactionListRow } from '../list/TransactionListRow';

const KIND_LABELS: Readonly<Record<TransactionKind, string>> = {
  paid_by_patient_to_organization: 'دفعة من مريض',
  // Counts as income only on the day on which a treatment is paid with it.
  paid_by_patient_as_credit: 'إيداع رصيد (يُحتسب عند استخدامه)',
  patient_credit_applied_to_treatment: 'دفعة من رصيد المريض',
  paid_by_organization_as_expense: 'نفقة',
  paid_by_organization_to_organization_member: 'دفعة لعضو في الفريق',
  added_to_organization_capital: 'تصحيح المحفظة',
  deducted_from_organization_capital: 'تصحيح المحفظة',
  transferred_out_of_wallet: 'تحويل من المحفظة',
  transferred_into_wallet: 'تحويل إلى المحفظة',
};

const LABELS_WITH_DEPOSITS: Readonly<Partial<Record<TransactionKind, string>>> = {
  paid_by_patient_as_credit: 'إيداع رصيد',
  patient_credit_applied_to_treatment: 'دفعة من رصيد المريض (احتُسبت عند إيداعه)',
};

const isConverted = (row: TransactionListRow) => amountAsPaid(row).currency !== row.currency;

/** The amount handed over, and its value in the currency of what it pays for, if that is another one. */
export const AMOUNT_EXPORT_COLUMNS = {
  amount: { header: 'المبلغ', type: 'currency', accessor: (row) => amountAsPaid(row).amount, width: 12 },
  currency: { header: 'العملة', type: 'currencyName', accessor: (row) => amountAsPaid(row).currency, width: 12 },
  worth: {
    header: 'ما يعادله',
    type: 'currency',
    accessor: (row) => (isConverted(row) ? (row.asked_amount ?? row.amount) : null),
    width: 12,
  },
  worth_currency: {
    header: 'بعملة',
    type: 'currencyName',
    accessor: (row) => (isConverted(row) ? row.currency : null),
    width: 12,
  },
} satisfies ExportConfig<TransactionListRow>['columns'];

/**
 * Stored amounts have no sign, but people add up the column. Rounded, because corrections of wallets carry
 * floating-point errors.
 */
const withSign = (column: typeof AMOUNT_EXPORT_COLUMNS.amount) => ({
  ...column,
  accessor: (row: TransactionListRow) => {
    const amount = column.accessor(row);
    return amount && roundToCents(isOfKind(NEGATIVE_AMOUNT_KINDS, row.kind) ? -amount : amount);
  },
});

/**
 * What a row is. Rows that are not part of the total at the end are marked: unpaid ones, and those of a patient's
 * credit that count at another time. It counts once, when a treatment is paid with it or already when it is deposited.
 */
export const kindColumn = (countsDeposits: boolean) =>
  ({
    header: 'النوع',
    accessor: ({ kind, paid_at, is_void_promise }) => {
      if (!isKnownTransactionKind(kind)) return '';
      const label = (countsDeposits && LABELS_WITH_DEPOSITS[kind]) || KIND_LABELS[kind];
      if (paid_at) return label;
      // As on screen: whoever has paid otherwise must not read in a file that they still owe it.
      return `${label} (${is_void_promise ? 'لم تعد مطلوبة' : 'لم تُدفع بعد'})`;
    },
    width: 30,
  }) satisfies ExportConfig<TransactionListRow>['columns'][string];

/** The columns that all exported lists of money share. */
export const TRANSACTION_EXPORT_COLUMNS = {
  treatment_type_name: {
    header: 'نوع المعالجة',
    accessor: ({ treatment_type_name }) => treatment_type_name ?? '',
    width: 20,
  },
  ...AMOUNT_EXPORT_COLUMNS,
  amount: withSign(AMOUNT_EXPORT_COLUMNS.amount),
  worth: withSign(AMOUNT_EXPORT_COLUMNS.worth),
  paid_at: { header: 'تاريخ الدفع', type: 'date', accessor: ({ paid_at }) => paid_at, width: 12 },
  due_at: { header: 'تاريخ الوجوب', type: 'date', accessor: ({ due_at }) => due_at, width: 12 },
  kind: kindColumn(false),
  notes: { header: 'ملاحظات', accessor: ({ notes }) => notes ?? '', width: 30 },
  group_notes: { header: 'ملاحظة الدفعة', accessor: ({ group_notes }) => group_notes ?? '', width: 30 },
} satisfies ExportConfig<TransactionListRow>['columns'];

/** The sum of the rows in one currency, as the last line of a file; by default, the sum of the daily totals on screen. */
export const sumLine = (displayCurrency: string, { title = 'الصافي', isCounted = isSummedKind } = {}) => {
  const net = netOfRows(displayCurrency, isCounted);
  let isMixed = false;
  return {
    add: (row: TransactionListRow) => {
      net.add(row);
      isMixed ||= Boolean(row.paid_at) && row.currency !== displayCurrency;
    },
    lines: () => {
      const { total, missing } = net.read();
      // Said, because balances elsewhere are converted at today's rates, and differ from this total.
      const remarks = [isMixed && 'حسب أسعار الصرف المسجّلة مع الدفعات.', missing > 0 && leftOutWarning(missing)];
      return [{ kind: title, amount: total, currency: displayCurrency, notes: remarks.filter(Boolean).join(' ') }];
    },
  } satisfies Totals<TransactionListRow>;
};
