/*
 * Draws a transfer between wallets as a single row: where the money left, where it arrived and how
 * much was moved. transferSidesOf takes the sides from the block's rows and looks up a leg that
 * the list lacks among the counterparts. A side can still be null, which the small helpers in the
 * component handle for names and amounts. Editing needs both sides, while deleting needs just the
 * id of the group.
 */
import ArrowLeft from 'lucide-react-native/icons/arrow-left';
import { memo } from 'react';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { mergeClasses } from '#/utils/mergeClasses';
import { MoneyRow } from './MoneyRow';
import { useMoneyList } from './moneyList';
import { TransactionRowMenu } from './TransactionRowMenu';
import { type PaymentGroupBlock, type TransferSide, transferSidesOf } from './transactionListItems';

const Towards = () => <Icon as={ArrowLeft} className="size-4 text-typography-500" />;

type Props = { group: PaymentGroupBlock; isOdd: boolean };

/** A transfer between wallets. It is shown whole even if a filter leaves only one of its rows. */
export const TransferGroupListItem = memo(({ group, isOdd }: Props) => {
  const { searchTerm, hasColumns, walletLabel, counterparts, onEditTransfer, onDeleteTransfer } = useMoneyList();
  const { from, to } = transferSidesOf(group.rows, counterparts);
  // With a single row, `second` is that same row. Both useInSight calls must run on each render,
  // as hooks may not be skipped, so the return for an empty block comes after them.
  const [first, second = first] = group.rows;
  useInSight(first?.id ?? '');
  useInSight(second?.id ?? '');
  if (!first) return null;
  const nameOf = (side: TransferSide | null) => (side ? walletLabel.ofSide(side) : 'محفظة أخرى');
  const drawName = (side: TransferSide | null) => (
    <SearchHighlightedText
      text={side && !hasColumns ? walletLabel.ofSideInBrief(side) : nameOf(side)}
      searchTerm={searchTerm}
      numberOfLines={1}
      className="min-w-0 shrink font-medium"
    />
  );
  // An unknown side draws nothing, so the first amount falls back from `from` to `to`. The second
  // is added when the currencies differ: 100 USD that became 5000 SYP shows both, 100 USD moved as
  // 100 USD shows one.
  const amountOf = (side: TransferSide | null) =>
    side && <StyledCurrency amount={side.amount} currency={side.currency} />;
  // toBlock has already turned a blank group note into null, so `??` then reaches the note of the
  // first leg.
  const note = (group.notes ?? first.notes)?.trim();
  return (
    <MoneyRow
      testID={`transfer-${group.id}`}
      direction="across"
      title="تحويل"
      main={
        <View className={mergeClasses('min-w-0 shrink', hasColumns && 'flex-row gap-2')}>
          {drawName(from)}
          <View className="min-w-0 shrink flex-row items-center gap-2">
            <Towards />
            {drawName(to)}
          </View>
        </View>
      }
      details={{ notes: note ? [note] : [] }}
      row={first}
      amount={
        // In narrow windows, each amount is beside its wallet.
        <View className={hasColumns ? 'flex-row items-center gap-2' : 'items-end self-start'}>
          {amountOf(from ?? to)}
          {from && to && from.currency !== to.currency && (
            <>
              {hasColumns && <Towards />}
              {amountOf(to)}
            </>
          )}
        </View>
      }
      menu={
        <TransactionRowMenu
          row={first}
          name={`تحويل من ${nameOf(from)} إلى ${nameOf(to)}`}
          onEdit={from && to && onEditTransfer ? () => onEditTransfer(group) : undefined}
          onDelete={onDeleteTransfer && (() => onDeleteTransfer(group.id))}
        />
      }
      isOdd={isOdd}
    />
  );
});
