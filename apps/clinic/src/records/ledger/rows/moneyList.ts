import { createContext, useContext } from 'react';
import type { ToothNumberingSystem } from '#/records/teeth/toothIds';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { AlreadyShown } from './describeTransaction';
import type { PaymentGroupBlock, TransferCounterpart } from './transactionListItems';
import type { useRowWalletLabel } from './useRowWalletLabel';

type Gate = (row: TransactionListRow) => boolean;

/** What all rows of a list need, read once for all of them. */
export type MoneyList = {
  /** What the page already shows; rows don't repeat it. */
  alreadyShown: AlreadyShown;
  searchTerm: string;
  /** Whether each row shows its date, because there are no headings for days. */
  hasDates: boolean;
  hasColumns: boolean;
  /** Whether rows show who recorded them: only in clinics with several members. */
  hasCreators: boolean;
  walletLabel: ReturnType<typeof useRowWalletLabel>;
  numberingSystem: ToothNumberingSystem;
  counterparts: ReadonlyMap<string, TransferCounterpart>;
  canEdit: Gate;
  canDelete: Gate;
  onEdit: (row: TransactionListRow) => void;
  onDelete: (row: TransactionListRow) => void;
  onEditPayment: (payment: PaymentGroupBlock) => void;
  /** Absent until the first sync has completed: some rows of a payment may still be missing. */
  onDeletePayment?: (payment: PaymentGroupBlock) => void;
  /** Absent without the right to edit transfers. */
  onEditTransfer?: (transfer: PaymentGroupBlock) => void;
  onDeleteTransfer?: (transferGroupId: string) => void;
};

export const MoneyListContext = createContext<MoneyList | null>(null);

/** Whether the menus of rows are rendered yet. They come after the first paint, so that the texts appear sooner. */
export const RowMenusContext = createContext(true);

export const useMoneyList = (): MoneyList => {
  const list = useContext(MoneyListContext);
  if (!list) throw new Error('Rows of money stand in a TransactionListContent');
  return list;
};
