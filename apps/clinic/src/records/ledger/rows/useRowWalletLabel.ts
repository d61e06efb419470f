import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import { useMemo } from 'react';
import { DEFAULT_WALLET_LABEL } from '#/components/money/walletSelectItems';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { useCustomWalletsEnabled } from '#/records/money/wallets/walletGates';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { TransferSide } from './transactionListItems';

/** For a custom wallet whose name has not reached this device yet. */
const UNNAMED = 'محفظة';

/** The labels of wallets in lists of transactions. */
export const useRowWalletLabel = () => {
  const { customWalletLabel, defaultWalletLabel, defaultWalletName, unnamedDefaultWalletLabel } = useWalletLabel();
  const hasCustomWallets = useCustomWalletsEnabled();
  return useMemo(
    () => ({
      /**
       * Without the currency, which the amount shows. Clinics without custom wallets need no label for the default
       * ones.
       */
      ofRow: (row: TransactionListRow): string | undefined =>
        row.wallet_id
          ? row.wallet_name || UNNAMED
          : defaultWalletName(walletCurrencyOf(row) ?? '') || (hasCustomWallets ? DEFAULT_WALLET_LABEL : undefined),
      /** Without the currency, for narrow rows: each amount is beside its wallet there. */
      ofSideInBrief: ({ walletId, walletName, currency }: TransferSide): string =>
        walletId
          ? walletName || UNNAMED
          : defaultWalletName(currency) ||
            (hasCustomWallets ? DEFAULT_WALLET_LABEL : unnamedDefaultWalletLabel(currency)),
      ofSide: ({ walletId, walletName, currency }: TransferSide): string =>
        walletId ? customWalletLabel({ name: walletName || UNNAMED, currency }) : defaultWalletLabel(currency),
    }),
    [customWalletLabel, defaultWalletLabel, defaultWalletName, unnamedDefaultWalletLabel, hasCustomWallets],
  );
};
