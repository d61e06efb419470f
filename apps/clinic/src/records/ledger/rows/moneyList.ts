import { createContext, useContext } from 'react';
import type { ToothNumberingSystem } from '#/records/teeth/toothIds';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { Told } from './describeTransaction';
import type { PaymentGroupBlock, TransferCounterpart } from './transactionListItems';
import type { useRowWalletLabel } from './useRowWalletLabel';

type Gate = (row: TransactionListRow) => boolean;

/** What all rows of a list share: asked and read once, not by each of them. */
export type MoneyList = {
  /** What the page has told already. */
  told: Told;
  searchTerm: string;
  /** Where no heading names the day. */
  hasDates: boolean;
  hasColumns: boolean;
  /** Where several people record money. */
  hasCreators: boolean;
  walletLabel: ReturnType<typeof useRowWalletLabel>;
  numberingSystem: ToothNumberingSystem;
  counterparts: ReadonlyMap<string, TransferCounterpart>;
  canEdit: Gate;
  canDelete: Gate;
  onEdit: (row: TransactionListRow) => void;
  onDelete: (row: TransactionListRow) => void;
  onEditPayment: (payment: PaymentGroupBlock) => void;
  /** Absent while some rows of a payment may still be on their way. */
  onDeletePayment?: (payment: PaymentGroupBlock) => void;
  /** Absent without the right to it. */
  onEditTransfer?: (transfer: PaymentGroupBlock) => void;
  onDeleteTransfer?: (transferGroupId: string) => void;
};

export const MoneyListContext = createContext<MoneyList | null>(null);

/** Whether the menus of the rows are drawn yet: they only follow the words that somebody waits for. */
export const RowMenusContext = createContext(true);

export const useMoneyList = (): MoneyList => {
  const list = useContext(MoneyListContext);
  if (!list) throw new Error('Rows of money stand in a TransactionListContent');
  return list;
};
