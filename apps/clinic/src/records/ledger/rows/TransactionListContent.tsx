/*
 * Turns rows of transactions into a list with headings, single rows, payments and transfers, and
 * owns the forms that edit the last two. Rows are first built into entries; `renderItem` then
 * picks a component for each. Rights, texts, wallet labels and handlers are collected once in a
 * `MoneyList` and reach the rows through context, so rows take few props. What is unfolded is one
 * list of keys, kept under `placeKey`. If the list ends where a payment or the collapsed unpaid
 * rows may go on, its last entry asks for the next page itself.
 */
import { type ComponentProps, Suspense, useCallback, useEffect, useMemo, useState } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { FoldingHeading } from '#/components/lists/FoldingHeading';
import { PageList } from '#/components/lists/PageList';
import { useKeptState } from '#/components/lists/useKeptState';
import { Text } from '#/components/Text';
import { useIsPainted } from '#/components/useIsPainted';
import { useIsAtLeast } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import type { WalletTransferEdit } from '#/records/money/walletTransfers/transferSides';
import { useIsMultiMemberOrg } from '#/records/team/useIsMultiMemberOrg';
import type { DaySums } from '../daySums/DaySumPill';
import type { TransactionListRow } from '../list/TransactionListRow';
import { CompactTransactionListItem } from './CompactTransactionListItem';
import { MoneyDayHeading, NOT_PAID_YET } from './MoneyDayHeading';
import { type MoneyList, MoneyListContext, RowMenusContext } from './moneyList';
import { PaymentGroupListItem } from './PaymentGroupListItem';
import { TransactionListItem } from './TransactionListItem';
import { TransferGroupListItem } from './TransferGroupListItem';
import {
  buildTransactionListItems,
  DUE_KEY,
  isTransferLeg,
  OTHERS_KEY,
  type PaymentGroupBlock,
  type TransactionListEntry,
  transferSidesOf,
} from './transactionListItems';
import { useClinicTexts } from './useClinicTexts';
import { useDeleteMoney } from './useDeleteMoney';
import { useRowWalletLabel } from './useRowWalletLabel';
import { useTransactionRowGates } from './useTransactionRowGates';
import { useTransferCounterparts } from './useTransferCounterparts';

/**
 * React's lazy loading expects a default export, so the named one is wrapped. The forms' code is
 * fetched when they are first wanted, not with the list.
 */
const PaymentGroupEditLayer = lazyPart(async () => ({
  default: (await import('../paymentGroups/PaymentGroupEditLayer')).PaymentGroupEditLayer,
}));
const WalletTransferLayer = lazyPart(async () => ({
  default: (await import('#/records/money/walletTransfers/WalletTransferLayer')).WalletTransferLayer,
}));

/**
 * Passed on to `PageList` as they are; `placeKey` and `onEndReached` are also used here.
 */
type ListProps = Pick<
  ComponentProps<typeof PageList>,
  'toolbar' | 'ListHeaderComponent' | 'ListEmptyComponent' | 'placeKey' | 'listKey' | 'onEndReached' | 'testID'
>;

type Props = ListProps & {
  rows: readonly TransactionListRow[];
  /** Whether the rows are grouped under their days. Otherwise each shows its date. */
  isByDay: boolean;
  searchTerm?: string;
  /** What the whole page is about; rows don't repeat it. */
  known?: 'patient' | 'treatment' | 'lab' | 'member';
  daySums?: DaySums;
  /** Opens a row's form. */
  onEdit: (row: TransactionListRow) => void;
  /** Whether a row has a form. The member's rights are checked here. */
  canEdit: (row: TransactionListRow) => boolean;
};

const isHeading = ({ type }: TransactionListEntry) => type === 'header';
const typeOf = ({ type }: TransactionListEntry) => (type === 'header' ? 'sectionHeader' : type);
const keyOf = ({ key }: TransactionListEntry) => key;

/**
 * Compares the payment's full count with how many of its rows end the list. With 5 rows of which
 * the last from elsewhere has index 2, 5 - 1 - 2 = 2 belong to it; a count of 3 makes it partial.
 * If all rows belong to it, the index is -1 and the result is the list's length. An empty list
 * gives 0 > 0, so false, and a last row without a count is not partial either.
 */
const isLastPaymentPartial = (rows: readonly TransactionListRow[]) => {
  const last = rows.at(-1);
  const isOfAnother = (row: TransactionListRow) => row.payment_group_id !== last?.payment_group_id;
  return (last?.group_row_count ?? 0) > rows.length - 1 - rows.findLastIndex(isOfAnother);
};

/** Loads the next page as soon as it is rendered. */
function LoadNextPage({ onEndReached }: { onEndReached: NonNullable<ListProps['onEndReached']> }) {
  // Runs again if `onEndReached` changes, so a caller should pass a stable function.
  useEffect(() => {
    onEndReached({ distanceFromEnd: 0 });
  }, [onEndReached]);
  return null;
}

/** A list of transactions, with the menus and forms to edit and delete them. */
export function TransactionListContent({
  rows,
  isByDay,
  searchTerm = '',
  known,
  daySums,
  onEdit,
  canEdit,
  ...list
}: Props) {
  const { timeZone } = useLocale();
  // Holds the keys of unfolded payments and also `DUE_KEY` for the unpaid rows. Closed is the
  // default, as a key that's absent means folded.
  const [opened, setOpened] = useKeptState<readonly string[]>(`${list.placeKey}:opened`, []);
  const toggle = useCallback(
    (key: string) => setOpened((all) => (all.includes(key) ? all.filter((other) => other !== key) : [...all, key])),
    [setOpened],
  );
  // In the ledger of the whole clinic, unpaid rows are collapsed: they come first, and would hide today's. Search
  // results are always shown.
  const isDueFolding = known === undefined && searchTerm === '';
  // Where the unpaid rows don't fold, they count as open whatever has been kept.
  const isDueClosed = isDueFolding && !opened.includes(DUE_KEY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the days begin at this zone's midnight
  const entries = useMemo(
    () => buildTransactionListItems(rows, isByDay, isDueClosed),
    [rows, isByDay, isDueClosed, timeZone],
  );

  const hasColumns = useIsAtLeast('xl');
  const hasCreators = useIsMultiMemberOrg();
  const walletLabel = useRowWalletLabel();
  const { areKnown, numberingSystem } = useClinicTexts();
  const counterparts = useTransferCounterparts(rows);
  const gates = useTransactionRowGates();
  // Editing a transfer goes with the right to add transfers; deleting has a right of its own.
  const canEditTransfers = useCan({ on: 'wallet_transfers', action: 'add' }).ok;
  const canDeleteTransfers = useCan({ on: 'wallet_transfers', action: 'delete' }).ok;
  const { deleteRow, deletePayment, deleteTransfer } = useDeleteMoney();
  const { isFirstSyncCompleted } = useSystemStatus();

  // The chosen payment stays in state after closing. The form gets null then, as the layer's
  // `isOpen` is checked along with it.
  const [payment, setPayment] = useState<PaymentGroupBlock>();
  const paymentLayer = useLazyLayer();
  const { open: openPaymentLayer } = paymentLayer;
  const editPayment = useCallback(
    (chosen: PaymentGroupBlock) => {
      setPayment(chosen);
      openPaymentLayer();
    },
    [openPaymentLayer],
  );
  const [transfer, setTransfer] = useState<WalletTransferEdit>();
  const transferLayer = useLazyLayer();
  const { open: openTransferLayer } = transferLayer;
  const editTransfer = useCallback(
    ({ id, rows: legs, paidAt, notes }: PaymentGroupBlock) => {
      // The list may have one side of a transfer, so the missing one is looked up among the
      // counterparts.
      const { from, to } = transferSidesOf(legs, counterparts);
      // The form needs both sides. If one still isn't known, it doesn't open.
      if (!from || !to) return;
      setTransfer({ transferGroupId: id, from, to, paidAt, note: notes });
      openTransferLayer();
    },
    [counterparts, openTransferLayer],
  );

  // Memoized because a new object would render all consumers of the context again. A page about a
  // treatment also has its patient on show, so both count as already shown. Payments can't be
  // deleted until the first sync is completed, since the device may not have all their items
  // before that. Handlers left undefined tell the rows that the action isn't offered.
  const shared = useMemo(
    (): MoneyList => ({
      alreadyShown: {
        patient: known === 'patient' || known === 'treatment',
        treatment: known === 'treatment',
        payee: known === 'lab' || known === 'member',
      },
      searchTerm,
      hasDates: !isByDay,
      hasColumns,
      hasCreators,
      walletLabel,
      numberingSystem,
      counterparts,
      // Both must agree: the page says whether the row has a form, the gates whether this member
      // may use it.
      canEdit: (row) => canEdit(row) && gates.canEdit(row),
      canDelete: gates.canDelete,
      onEdit,
      onDelete: deleteRow,
      onEditPayment: editPayment,
      onDeletePayment: isFirstSyncCompleted ? ({ id }) => deletePayment(id, gates.canDelete) : undefined,
      onEditTransfer: canEditTransfers ? editTransfer : undefined,
      onDeleteTransfer: canDeleteTransfers ? deleteTransfer : undefined,
    }),
    [
      known,
      searchTerm,
      isByDay,
      hasColumns,
      hasCreators,
      walletLabel,
      numberingSystem,
      counterparts,
      canEdit,
      gates,
      onEdit,
      deleteRow,
      editPayment,
      isFirstSyncCompleted,
      deletePayment,
      canEditTransfers,
      editTransfer,
      canDeleteTransfers,
      deleteTransfer,
    ],
  );

  // The next page is loaded at once if it may have the rest of the last payment, whose total would be too low, or more
  // of the collapsed unpaid rows.
  const isCutOff = isLastPaymentPartial(rows) || (isDueClosed && entries.at(-1)?.key === DUE_KEY);
  // Marks the last entry. For the collapsed unpaid rows that is their heading: if it ends the
  // list, no paid row has been reached, and more unpaid ones may follow.
  const cutOff = isCutOff ? entries.at(-1)?.key : undefined;
  // Stays falsy without `onEndReached`, so lists that are given whole never try to load.
  const loadNextPage = cutOff && list.onEndReached;

  // Rows inside the payment's form use the narrow layout, even if the window is wide enough for
  // columns.
  const inLayer = useMemo(() => ({ ...shared, hasColumns: false }), [shared]);

  // Has what changes the look of entries among its dependencies; a value used here but left out of
  // them would leave stale rows on screen.
  const renderItem = useCallback(
    ({ item: entry, isPinned }: { item: TransactionListEntry; isPinned?: boolean }) => {
      const draw = () => {
        if (entry.type === 'item') return <TransactionListItem row={entry.item} isOdd={entry.isOdd} />;
        if (entry.type === 'group') {
          // Transfers arrive as groups too, so they have to be told apart before the group is
          // taken for a payment. One leg among the rows is enough.
          if (entry.group.rows.some(isTransferLeg)) {
            return <TransferGroupListItem group={entry.group} isOdd={entry.isOdd} />;
          }
          const fold = { isOpen: opened.includes(entry.key), foldKey: entry.key, onToggle: toggle };
          return <PaymentGroupListItem group={entry.group} isOdd={entry.isOdd} {...fold} />;
        }
        // The heading for the remaining results has a key of its own and no day, so it's handled
        // before the headings of days.
        if (entry.key === OTHERS_KEY) return <MoneyDayHeading day={null} title="نتائج أخرى" />;
        // The unpaid rows get a plain heading where they don't fold, as in search results or on a
        // patient's page.
        if (entry.key !== DUE_KEY || !isDueFolding) {
          return <MoneyDayHeading day={entry.day} sum={daySums?.get(entry.day ?? '')} />;
        }
        return (
          <FoldingHeading
            isOpen={!isDueClosed}
            onToggle={() => toggle(DUE_KEY)}
            count={entry.count}
            isPinned={isPinned}
            testID="money-due"
          >
            <Text numberOfLines={1} className="min-w-0 flex-1 font-semibold text-sm text-typography-700">
              {NOT_PAID_YET}
            </Text>
          </FoldingHeading>
        );
      };
      // The loader sits beside the last entry, so it is mounted when the list gets to render that
      // entry.
      return (
        <>
          {draw()}
          {entry.key === cutOff && loadNextPage && <LoadNextPage onEndReached={loadNextPage} />}
        </>
      );
    },
    [daySums, cutOff, loadNextPage, opened, toggle, isDueFolding, isDueClosed],
  );
  const isPainted = useIsPainted(areKnown);
  // Nothing is drawn until the clinic's texts are known. The return comes after the last hook, as
  // React requires.
  if (!areKnown) return null;
  // Menus have a context of their own, so the change of `isPainted` doesn't replace the shared
  // object. The forms are inside the provider too, but rows in the payment's form get `inLayer`
  // instead. The transfer's form is keyed by its group, so choosing another transfer starts it
  // afresh rather than keeping the fields of the last one.
  return (
    <MoneyListContext.Provider value={shared}>
      <RowMenusContext.Provider value={isPainted}>
        <PageList
          {...list}
          rows={entries}
          keyOf={keyOf}
          renderItem={renderItem}
          getItemType={typeOf}
          isHeading={isByDay ? isHeading : undefined}
          estimatedItemSize={56}
        />
      </RowMenusContext.Provider>
      <Suspense fallback={null}>
        {paymentLayer.isWanted && (
          <PaymentGroupEditLayer
            group={(paymentLayer.isOpen && payment) || null}
            onClose={paymentLayer.close}
            isItemEditable={gates.canEdit}
            renderRow={(row) => (
              <MoneyListContext.Provider value={inLayer}>
                <CompactTransactionListItem row={row} />
              </MoneyListContext.Provider>
            )}
          />
        )}
        {transferLayer.isWanted && transfer && (
          <WalletTransferLayer
            key={transfer.transferGroupId}
            editing={transfer}
            from={transfer.from}
            isOpen={transferLayer.isOpen}
            onClose={transferLayer.close}
          />
        )}
      </Suspense>
    </MoneyListContext.Provider>
  );
}
