import Pencil from 'lucide-react-native/icons/pencil';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { useContext } from 'react';
import { View } from 'react-native';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { useAmountText } from '#/components/money/useAmountText';
import { RowNameContext } from '#/components/rowName';
import type { TransactionListRow } from '../list/TransactionListRow';
import { RowMenusContext } from './moneyList';
import { RecordedBy } from './RecordedBy';
import { type ShownAmount, signedDisplayAmount } from './transactionListItems';

type Props = {
  row: TransactionListRow;
  /** The row's name for screen readers, to which the amount is added: many rows have the same name. */
  name: string;
  /** Absent if `row` has the amount. */
  amounts?: readonly ShownAmount[];
  /** Whether the row is an item of a payment group. */
  isPart?: boolean;
  /** Each is absent if it isn't possible. */
  onEdit?: () => void;
  onEditPayment?: () => void;
  onDelete?: () => void;
};

const mirrored = 'rtl:-scale-x-100';

/** Takes the menu's place, so that the amounts of all rows are aligned. */
const menuPlaceholder = <View className="size-8" />;

/** The menu of a transaction; there is none without actions. */
export function TransactionRowMenu({ row, name, amounts, isPart = false, onEdit, onEditPayment, onDelete }: Props) {
  const areDrawn = useContext(RowMenusContext);
  const amountText = useAmountText();
  const actions = [
    ...(onEdit ? [{ id: 'edit', label: 'تعديل', icon: Pencil, iconWrapperClassName: mirrored, onPress: onEdit }] : []),
    ...(onEditPayment
      ? [
          {
            id: 'edit-payment',
            label: 'تعديل تاريخ الدفعة وملاحظتها',
            icon: Pencil,
            iconWrapperClassName: mirrored,
            onPress: onEditPayment,
          },
        ]
      : []),
    ...(onDelete ? [{ id: 'delete', label: 'حذف', icon: Trash2, isDestructive: true, onPress: onDelete }] : []),
  ];
  if (actions.length === 0 || !areDrawn) return menuPlaceholder;
  const shown = (amounts ?? [signedDisplayAmount(row)]).filter((one) => one !== null);
  const sums = shown.map(({ amount, currency }) => amountText({ amount: Math.abs(amount), currency }));
  return (
    <RowNameContext value={[name, ...sums].join('، ')}>
      <ActionsMenu place={isPart ? 'part' : 'row'} actions={actions} testID="transaction-menu">
        <RecordedBy row={row} />
      </ActionsMenu>
    </RowNameContext>
  );
}
