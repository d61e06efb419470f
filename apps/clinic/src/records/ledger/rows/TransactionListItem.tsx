import { memo } from 'react';
import { useInSight } from '../../../library/lists/paging/rowsInSight';
import type { TransactionListRow } from '../list/TransactionListRow';
import { describeTransaction, isCredit, transactionTitle } from './describeTransaction';
import { MoneyAmounts } from './MoneyAmounts';
import { MoneyRow } from './MoneyRow';
import { useMoneyList } from './moneyList';
import { TransactionRowMenu } from './TransactionRowMenu';
import { isOutgoing } from './transactionListItems';

type Props = {
  row: TransactionListRow;
  isOdd: boolean;
  /** Of the payment that it is all of. */
  paymentNote?: string | null;
  onEditPayment?: () => void;
};

/** Money that came in or went out. */
export const TransactionListItem = memo(({ row, isOdd, paymentNote, onEditPayment }: Props) => {
  useInSight(row.id);
  const { told, hasColumns, walletLabel, canEdit, canDelete, onEdit, onDelete } = useMoneyList();
  const title = transactionTitle(row, told);
  const { main, isMainPatient, details } = describeTransaction(row, { ...told, title: hasColumns });
  return (
    <MoneyRow
      testID={`transaction-${row.id}`}
      direction={isCredit(row) ? 'credit' : isOutgoing(row) ? 'out' : 'in'}
      title={title}
      main={main ?? (hasColumns ? undefined : title)}
      isArchivedPatient={isMainPatient && Boolean(row.patient_archived_at)}
      details={paymentNote ? { ...details, after: [...(details.after ?? []), paymentNote.trim()] } : details}
      // What is not paid lies in none.
      wallet={row.paid_at ? walletLabel.ofRow(row) : undefined}
      row={row}
      amount={<MoneyAmounts rows={[row]} />}
      menu={
        <TransactionRowMenu
          row={row}
          onEdit={canEdit(row) ? () => onEdit(row) : undefined}
          onEditPayment={onEditPayment}
          onDelete={canDelete(row) ? () => onDelete(row) : undefined}
        />
      }
      isOdd={isOdd}
    />
  );
});
