import { useLayoutEffect, useMemo } from 'react';
import { holdKeys } from '#/components/layers/heldKeys';
import type { WalletContext } from '#/components/money/walletSelectItems';
import { useCustomWallets } from './useCustomWallets';
import { useDefaultWalletNames } from './useDefaultWalletNames';
import { useCustomWalletsEnabled } from './walletGates';
import { defaultWalletKey } from './walletKeys';

/**
 * The wallets that an amount's field offers; undefined if there is nothing to choose from.
 *
 *     const wallets = useWalletPickerWallets(record.wallet_key);
 *     <AmountCurrencyField wallet={wallets && { ...wallets, name: 'wallet_key' }} />
 */
export const useWalletPickerWallets = (currentKey?: string | null): Omit<WalletContext, 'walletKey'> | undefined => {
  const isEnabled = useCustomWalletsEnabled();
  const { wallets, isLoading } = useCustomWallets();
  const defaultWalletNames = useDefaultWalletNames();
  // Whoever types on would else look for a wallet among the currencies, and leave the money in another one.
  useLayoutEffect(() => (isLoading ? holdKeys() : undefined), [isLoading]);
  return useMemo(() => {
    const hasChoice =
      wallets.some(({ id, archived_at }) => !archived_at || id === currentKey) ||
      Object.keys(defaultWalletNames).length > 0;
    if (!isEnabled || !hasChoice) return undefined;
    return {
      wallets: wallets.map(({ id, name, currency, archived_at }) => ({
        id,
        name: name ?? '',
        currency: currency ?? '',
        archived: !!archived_at,
      })),
      defaultWalletKey,
      defaultWalletNames,
    };
  }, [isEnabled, wallets, defaultWalletNames, currentKey]);
};
