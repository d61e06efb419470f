/*
 * Shows the rows of one payment as a block: a head made with `MoneyRow` that has the total, then
 * the items on a rail below it. What the items have in common, such as payee, patient, wallet or
 * note, moves up into the head, and the items are told to hide it. A payment with one listed row
 * becomes an ordinary row instead. Long payments fold; whether they are open is kept by the
 * parent, which gets `foldKey` back through `onToggle`. Rights are checked here for the listed
 * rows before the menu offers to edit or delete.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { memo } from 'react';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { StartRail } from '#/components/StartRail';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { mergeClasses } from '#/utils/mergeClasses';
import { formatPaymentItemsCount, PAYMENT_GROUP_TITLES } from '../paymentGroups/paymentGroupTexts';
import { useCanEditPayment } from '../paymentGroups/useCanEditPayment';
import { useSeesEveryRowOfPayment } from '../paymentGroups/useSeesEveryRowOfPayment';
import { CompactTransactionListItem } from './CompactTransactionListItem';
import {
  isCredit,
  numberedNameOf,
  patientNameOf,
  patientTextOf,
  payeeNameOf,
  transactionTitle,
} from './describeTransaction';
import { MoneyAmounts } from './MoneyAmounts';
import { MoneyRow } from './MoneyRow';
import { useMoneyList } from './moneyList';
import { TransactionListItem } from './TransactionListItem';
import { TransactionRowMenu } from './TransactionRowMenu';
import { isOutgoing, type PaymentGroupBlock, paymentWalletDisplay, sharedBy } from './transactionListItems';

/**
 * Kinds of newer versions, and groups that haven't been synced yet, have no title: they get that of their first row.
 */
const titles: Partial<Record<string, string>> = PAYMENT_GROUP_TITLES;

/** Payments with more items are collapsed at first: the payouts of one payday would fill many screens. */
const FEW_ITEMS = 5;

/**
 * `foldKey` is handed back to `onToggle`, so the parent can give the same function to each
 * payment. With a new closure per row, `memo` would not save a render.
 */
type Props = {
  group: PaymentGroupBlock;
  isOdd: boolean;
  isOpen: boolean;
  onToggle: (foldKey: string) => void;
  foldKey: string;
};

/** Renders nothing, but keeps a collapsed item up to date: the payment's total includes it. */
const ClosedItem = ({ id }: { id: string }) => {
  useInSight(id);
  return null;
};

/** A payment group: its total, and its items below. */
export const PaymentGroupListItem = memo(({ group, isOdd, isOpen, onToggle, foldKey }: Props) => {
  const { alreadyShown, hasColumns, walletLabel, canDelete, onEditPayment, onDeletePayment } = useMoneyList();
  const { numberFormatter } = useLocale();
  const canEditPayment = useCanEditPayment(group.createdByMemberId, group.kind);
  const seesEveryRow = useSeesEveryRowOfPayment(group.kind);
  const isTouch = useIsTouch();
  const writeNumber = useNamesakeText();
  const { rows, kind, notes, totals, isPartial } = group;
  const [first] = rows;
  // This return has to stay below the hooks above, which React needs to run in the same order on
  // each render.
  if (!first) return null;
  // One patient who isn't archived is enough to keep editing possible. Deleting doesn't depend on
  // this.
  const isAllArchived = rows.every((row) => row.patient_archived_at);
  const edit = canEditPayment && !isAllArchived ? () => onEditPayment(group) : undefined;
  // Covers the listed rows. Items that aren't listed are the reason for `seesEveryRow`, and
  // `onDeletePayment` gets the whole group to deal with them.
  const isDeletable = canEditPayment && seesEveryRow && rows.every(canDelete);
  const shown = formatPaymentItemsCount(rows.length, numberFormatter.format);
  // With 8 rows listed of a payment that has 27, this reads "8 بنود من 27"; a complete payment has
  // just the first part.
  const count = isPartial ? `${shown} من ${numberFormatter.format(first.group_row_count ?? 0)}` : shown;
  // A lone row has no head to carry the payment's facts, so the note and the form are passed
  // along, and `partOf` says "1 of 24" or the like if other items exist.
  if (rows.length === 1) {
    const partOf = isPartial ? count : undefined;
    return <TransactionListItem row={first} isOdd={isOdd} partOf={partOf} paymentNote={notes} onEditPayment={edit} />;
  }

  const payee = !alreadyShown.payee && sharedBy(rows, payeeNameOf);
  // Compared by profile and not by name, as two patients may share a name. If they differ, the
  // head names no patient and the items name their own.
  const isOnePatient = sharedBy(rows, ({ patient_profile_id }) => patient_profile_id) !== undefined;
  const patient = isOnePatient && !alreadyShown.patient && patientNameOf(first);
  // `header` is the row whose wallet the head shows, if there is one; `perRow` tells the items to
  // show theirs.
  const { header, perRow } = paymentWalletDisplay(rows);
  // On the page of a payee the group's title is passed over, and the first row's title is taken.
  const title = (!alreadyShown.payee && titles[kind ?? '']) || transactionTitle(first, alreadyShown);
  // The payee comes first. For a payment to a lab for one patient, the head therefore names the
  // lab, and the patient moves into the details.
  const who = payee || patient;
  const patientOfPayee = payee && patient ? patientTextOf(first, writeNumber) : null;
  // Five items stay open; with six the payment folds.
  const isFolding = rows.length > FEW_ITEMS;
  // In a collapsible payment, the button that opens it has the count.
  const counted = !isFolding && count;
  // The count must appear once. Without a person to name, a wide head has it as `main`, so it's
  // left out here; a narrow head has the title as `main`, so the count belongs here. While
  // folding, `counted` is false and the filter below drops it.
  const details = [patientOfPayee, (who || !hasColumns) && counted];
  // The head counts as credit only if all its rows are; otherwise the first row decides between in
  // and out. The stripe of odd rows is on the outer view, so that it covers the items too, and the
  // head is passed `isOdd={false}`. A closed payment still renders a `ClosedItem` per row, because
  // the total depends on them. An item's note is hidden if it equals the payment's after trimming.
  return (
    <View testID={`payment-${group.id}`} className={isOdd ? 'bg-background-50 pb-2' : 'pb-2'}>
      <MoneyRow
        testID={`payment-${group.id}-head`}
        direction={rows.every(isCredit) ? 'credit' : isOutgoing(first) ? 'out' : 'in'}
        title={title}
        main={who || (hasColumns ? counted : title)}
        isPatient={!payee && Boolean(patient)}
        details={{
          before: details.filter((text) => typeof text === 'string'),
          notes: notes ? [notes.trim()] : [],
        }}
        wallet={header ? walletLabel.ofRow(header) : undefined}
        row={first}
        amount={<MoneyAmounts rows={rows} amounts={totals} bold />}
        menu={
          <TransactionRowMenu
            row={first}
            name={payee || (patient && numberedNameOf(first, writeNumber)) || title}
            amounts={totals}
            onEdit={edit}
            onDelete={isDeletable && onDeletePayment ? () => onDeletePayment(group) : undefined}
          />
        }
        isOdd={false}
      />
      <StartRail railClassName="start-edge ms-2 rounded-full bg-outline-300">
        {isFolding && (
          <Pressable
            role="button"
            aria-expanded={isOpen}
            onPress={() => onToggle(foldKey)}
            testID={`payment-${group.id}-items`}
            className={mergeClasses(
              'flex-row items-center gap-2 px-edge active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2',
              isTouch ? 'min-h-11' : 'min-h-9',
            )}
          >
            <View className="w-6" />
            {hasColumns && <View className="w-32" />}
            <Text className="font-medium text-sm text-typography-700">{count}</Text>
            <Icon as={isOpen ? ChevronUp : ChevronDown} className="size-4 text-typography-600" />
          </Pressable>
        )}
        {rows.map((row) =>
          isFolding && !isOpen ? (
            <ClosedItem key={row.id} id={row.id} />
          ) : (
            <CompactTransactionListItem
              key={row.id}
              row={row}
              hidesPatient={isOnePatient}
              hidesPayee={Boolean(payee)}
              hidesNote={row.notes?.trim() === notes?.trim()}
              showsWallet={perRow}
            />
          ),
        )}
      </StartRail>
    </View>
  );
});
