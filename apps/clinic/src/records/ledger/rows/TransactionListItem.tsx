/*
 * Draws one money row: the list context supplies the page-wide settings, transactionTitle and
 * describeTransaction put the row into words, and MoneyRow receives title, main part, details,
 * amount and menu. It must be rendered below a MoneyListContext provider, since useMoneyList
 * throws without one.
 */
import { memo } from 'react';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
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
  /** "1 of 3", if the list has no other row of the payment. */
  partOf?: string;
  paymentNote?: string | null;
  onEditPayment?: () => void;
};

/** A single transaction. */
export const TransactionListItem = memo(({ row, isOdd, partOf, paymentNote, onEditPayment }: Props) => {
  useInSight(row.id);
  const { alreadyShown, hasColumns, walletLabel, canEdit, canDelete, onEdit, onDelete } = useMoneyList();
  const title = transactionTitle(row, alreadyShown);
  // With columns the title counts as shown, so a wallet correction loses its title fact and its
  // note moves up to `main`. Without columns, the title itself is `main` for such a row.
  const known = { ...alreadyShown, title: hasColumns };
  const { main, isMainPatient, name = title, details } = describeTransaction(row, known, useNamesakeText());
  // The set keeps a text once when the row and its payment carry the same note; both are trimmed
  // before they meet here. A null payment note becomes undefined through the optional call and is
  // filtered out.
  const notes = new Set([partOf, ...(details.notes ?? []), paymentNote?.trim()].filter((text) => text !== undefined));
  return (
    <MoneyRow
      testID={`transaction-${row.id}`}
      direction={isCredit(row) ? 'credit' : isOutgoing(row) ? 'out' : 'in'}
      title={title}
      main={main ?? (hasColumns ? undefined : title)}
      isPatient={isMainPatient}
      details={{ ...details, notes: [...notes] }}
      // Unpaid money is in no wallet.
      wallet={row.paid_at ? walletLabel.ofRow(row) : undefined}
      row={row}
      amount={<MoneyAmounts rows={[row]} />}
      menu={
        <TransactionRowMenu
          row={row}
          name={name}
          onEdit={canEdit(row) ? () => onEdit(row) : undefined}
          onEditPayment={onEditPayment}
          onDelete={canDelete(row) ? () => onDelete(row) : undefined}
        />
      }
      isOdd={isOdd}
    />
  );
});
