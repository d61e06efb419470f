import { memo } from 'react';
import { View } from 'react-native';
import { StartRail } from '#/components/StartRail';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatPaymentItemsCount, PAYMENT_GROUP_TITLES } from '../paymentGroups/paymentGroupTexts';
import { useCanEditPayment } from '../paymentGroups/useCanEditPayment';
import { CompactTransactionListItem } from './CompactTransactionListItem';
import { isCredit, patientNameOf, patientTextOf, payeeNameOf, transactionTitle } from './describeTransaction';
import { MoneyAmounts } from './MoneyAmounts';
import { MoneyRow } from './MoneyRow';
import { useMoneyList } from './moneyList';
import { TransactionListItem } from './TransactionListItem';
import { TransactionRowMenu } from './TransactionRowMenu';
import { isOutgoing, type PaymentGroupBlock, paymentWalletDisplay, sharedBy } from './transactionListItems';

/** A payment that a newer version has made, and one whose group has not arrived, go by their first row. */
const titles: Partial<Record<string, string>> = PAYMENT_GROUP_TITLES;

type Props = { group: PaymentGroupBlock; isOdd: boolean };

/** A payment of several things: what it was in all, and each of them along a rail. */
export const PaymentGroupListItem = memo(({ group, isOdd }: Props) => {
  const { told, hasColumns, walletLabel, onEditPayment } = useMoneyList();
  const { numberFormatter } = useLocale();
  const canEditPayment = useCanEditPayment(group.createdByMemberId, group.kind);
  const { rows, kind, notes, totals, isPartial } = group;
  const [first] = rows;
  if (!first) return null;
  const isAllArchived = rows.every((row) => row.patient_archived_at);
  const edit = canEditPayment && !isAllArchived ? () => onEditPayment(group) : undefined;
  const shown = formatPaymentItemsCount(rows.length, numberFormatter.format);
  const count = isPartial ? `${shown} من ${numberFormatter.format(first.group_row_count ?? 0)}` : shown;
  if (rows.length === 1) {
    const partOf = isPartial ? count : undefined;
    return <TransactionListItem row={first} isOdd={isOdd} partOf={partOf} paymentNote={notes} onEditPayment={edit} />;
  }

  const payee = !told.payee && sharedBy(rows, payeeNameOf);
  const isOnePatient = sharedBy(rows, ({ patient_profile_id }) => patient_profile_id) !== undefined;
  const patient = isOnePatient && !told.patient && patientNameOf(first);
  const { header, perRow } = paymentWalletDisplay(rows);
  const title = (!told.payee && titles[kind ?? '']) || transactionTitle(first, told);
  const who = payee || patient;
  const patientOfPayee = payee && patient ? patientTextOf(first) : null;
  const details = [patientOfPayee, (who || !hasColumns) && count];
  return (
    <View testID={`payment-${group.id}`} className={isOdd ? 'bg-background-50 pb-2' : 'pb-2'}>
      <MoneyRow
        testID={`payment-${group.id}-head`}
        direction={rows.every(isCredit) ? 'credit' : isOutgoing(first) ? 'out' : 'in'}
        title={title}
        main={who || (hasColumns ? count : title)}
        isArchivedPatient={!payee && Boolean(patient && first.patient_archived_at)}
        details={{
          before: details.filter((text) => typeof text === 'string'),
          notes: notes ? [notes.trim()] : [],
        }}
        wallet={header ? walletLabel.ofRow(header) : undefined}
        row={first}
        amount={<MoneyAmounts rows={rows} amounts={totals} bold />}
        menu={<TransactionRowMenu row={first} onEdit={edit} />}
        isOdd={false}
      />
      <StartRail railClassName="start-6 rounded-full bg-outline-300">
        {rows.map((row) => (
          <CompactTransactionListItem
            key={row.id}
            row={row}
            hidesPatient={isOnePatient}
            hidesPayee={Boolean(payee)}
            hidesNote={row.notes?.trim() === notes?.trim()}
            showsWallet={perRow}
          />
        ))}
      </StartRail>
    </View>
  );
});
