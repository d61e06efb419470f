/*
 * Decides which actions the menu of a wallet offers, from the viewer's permissions, the feature
 * gates and the other wallets there are. The hooks run once for the list, and the returned plain
 * function can then be called for each card.
 */
import { useCan, useCanAny } from '#/library/permissions/useCan';
import { useViewCurrencies } from '#/records/money/rates/convertedTotals/viewCurrencies';
import type { CustomWallet } from '#/records/money/wallets/useCustomWallets';
import { useCrossCurrencyWalletTransfersEnabled, useCustomWalletsEnabled } from '#/records/money/wallets/walletGates';
import type { WalletCard } from './buildWalletCards';

/** Returns a function that tells which entries the menu of a wallet has for the viewer. */
export const useWalletEntries = (customWallets: readonly CustomWallet[]) => {
  const hasCustomWallets = useCustomWalletsEnabled();
  const crossesCurrencies = useCrossCurrencyWalletTransfersEnabled();
  const currencies = useViewCurrencies();
  // Either of the two abilities is enough to offer the correction.
  const { ok: canCorrect } = useCanAny([
    { on: 'wallet_balancing', action: 'deposit' },
    { on: 'wallet_balancing', action: 'withdraw' },
  ]);
  const { ok: canTransfer } = useCan({ on: 'wallet_transfers', action: 'add' });
  const { ok: canEdit } = useCan({ on: 'wallets', action: 'edit' });
  const { ok: canNameDefault } = useCan({ on: 'wallets', action: 'name_default' });

  return ({ walletId, currency }: Pick<WalletCard, 'walletId' | 'currency'>) => {
    // A wallet that was deleted, or has not been synced yet, can't be changed.
    const isKnown = walletId === null || customWallets.some(({ id }) => id === walletId);
    // A custom wallet can count on the default wallet of its currency. A default wallet needs a
    // custom one that isn't archived, or another currency: with only a pound wallet beside it, the
    // dollar default has a partner only if transfers may cross currencies.
    const hasOtherWallet =
      walletId !== null ||
      (crossesCurrencies && currencies.some((other) => other !== currency)) ||
      customWallets.some((wallet) => !wallet.archived_at && (crossesCurrencies || wallet.currency === currency));
    return {
      balance: canCorrect && isKnown && (walletId === null || hasCustomWallets),
      rename: hasCustomWallets && isKnown && (walletId === null ? canNameDefault : canEdit),
      transfer: hasCustomWallets && isKnown && canTransfer && hasOtherWallet,
    };
  };
};
