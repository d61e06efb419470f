import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import { useMemo } from 'react';
import { DEFAULT_WALLET_LABEL } from '#/components/money/walletSelectItems';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { useCustomWalletsEnabled } from '#/records/money/wallets/walletGates';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { TransferSide } from './transactionListItems';

/** A clinic's own wallet whose name has not reached this device. */
const UNNAMED = 'محفظة';

/** What wallets are called in rows of money. */
export const useRowWalletLabel = () => {
  const { customWalletLabel, defaultWalletLabel, defaultWalletName } = useWalletLabel();
  const hasCustomWallets = useCustomWalletsEnabled();
  return useMemo(
    () => ({
      /** Its amount says in which currency. A clinic that has only those of its currencies needs no word for them. */
      ofRow: (row: TransactionListRow): string | undefined =>
        row.wallet_id
          ? row.wallet_name || UNNAMED
          : defaultWalletName(walletCurrencyOf(row) ?? '') || (hasCustomWallets ? DEFAULT_WALLET_LABEL : undefined),
      ofSide: ({ walletId, walletName, currency }: TransferSide): string =>
        walletId ? customWalletLabel({ name: walletName || UNNAMED, currency }) : defaultWalletLabel(currency),
    }),
    [customWalletLabel, defaultWalletLabel, defaultWalletName, hasCustomWallets],
  );
};
