import { isOfKind, PATIENT_CREDIT_DEPOSIT_KINDS, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { ExportConfig } from '#/library/export/ExportConfig';
import { PATIENT_NAME_COLUMN } from '#/records/patients/namesakes/patientNameInFile';
import { getFullName } from '#/utils/getFullName';
import { hasIds } from '../ledgerSql';
import type { TransactionListRow } from '../list/TransactionListRow';
import { chosenTypes, type TransactionFilters } from '../transactionFilters';
import { getTransactionFilterDescribers, type TransactionExportFilters } from './getTransactionFilterDescribers';
import { kindColumn, sumLine, TRANSACTION_EXPORT_COLUMNS } from './transactionExportColumns';
import { walletLabelInFile } from './walletLabelInFile';
import { walletLines } from './walletLines';

type Options = {
  locale: string;
  /** The clinic's names for the default wallets, by currency. */
  defaultWalletNames?: Readonly<Partial<Record<string, string>>>;
  /** The currency of the list's daily totals, and so of the file's last line. */
  displayCurrency: string;
  /** Whether the clinic's wallets count patients' credit once it is deposited. */
  includeCredits: boolean;
  filters: TransactionFilters;
};

const isDeposit = (kind: string | null) => isOfKind(PATIENT_CREDIT_DEPOSIT_KINDS, kind);

export const allTransactionsExportConfig = ({
  locale,
  defaultWalletNames,
  displayCurrency,
  includeCredits,
  filters,
}: Options): ExportConfig<TransactionListRow, TransactionExportFilters> => {
  const { paid_at, due_at, amount, currency, treatment_type_name, notes, group_notes } = TRANSACTION_EXPORT_COLUMNS;
  const isOfWallets = hasIds(filters.walletKeys);
  // Among other money, deposits only count once they are used. By themselves, they would add up to nothing.
  const isOfDeposits = chosenTypes(filters)?.every((type) => type === 'credit') ?? false;
  const walletOf = (row: TransactionListRow) => {
    const held = row.currency && walletCurrencyOf(row);
    if (!held) return '';
    // The name of a wallet may arrive after its money.
    const name = row.wallet_id ? (row.wallet_name ?? 'محفظة') : defaultWalletNames?.[held];
    return walletLabelInFile(name, held);
  };
  return {
    title: 'المعاملات المالية',
    filename: 'transactions',
    columns: {
      paid_at,
      due_at,
      kind: kindColumn(isOfWallets ? includeCredits : isOfDeposits),
      amount,
      currency,
      wallet: { header: 'المحفظة', accessor: walletOf, width: 24 },
      patient_name: PATIENT_NAME_COLUMN,
      treatment_type_name,
      beneficiary: {
        header: 'المستفيد',
        accessor: (row) =>
          row.lab_payee_name ??
          getFullName({
            first_name: row.organization_member_first_name,
            last_name: row.organization_member_last_name,
          }),
        width: 20,
      },
      expense_category_name: {
        header: 'فئة النفقة',
        accessor: ({ expense_category_name }) => expense_category_name ?? '',
        width: 16,
      },
      notes,
      group_notes,
    },
    closingLines: ({ search }) => {
      // The screen shows no totals during a search.
      if (search) return undefined;
      if (isOfWallets) return walletLines(filters, { includeCredits, walletOf });
      return sumLine(displayCurrency, isOfDeposits ? { title: 'مجموع الإيداعات', isCounted: isDeposit } : {});
    },
    filterDescribers: getTransactionFilterDescribers(locale),
  };
};
