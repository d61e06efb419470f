import { defaultWalletKey, walletKeyOf } from '../wallets/walletKeys';

/** A wallet that a transfer may leave or reach. */
export type WalletTransferOption = { key: string; label: string; currency: string; walletId: string | null };

export type WalletOfTransfer = { walletId: string | null; currency: string };

type CustomWallet = { id: string; name: string | null; currency: string | null; archived_at: string | null };

type Known = {
  /** The wallets that the transfer already has: they are offered even if they were archived or deleted since. */
  own: readonly WalletOfTransfer[];
  viewCurrencies: readonly string[];
  wallets: readonly CustomWallet[];
  defaultWalletLabel: (currency: string) => string;
  customWalletLabel: (wallet: Pick<CustomWallet, 'name' | 'currency'>) => string;
};

/** All wallets between which money can move, each currency's default wallet before those that the clinic made. */
export const walletTransferOptions = ({
  own,
  viewCurrencies,
  wallets,
  defaultWalletLabel,
  customWalletLabel,
}: Known): WalletTransferOption[] => {
  const ownKeys = own.map(({ walletId, currency }) => walletKeyOf(walletId, currency));
  const byDefault = (currency: string): WalletTransferOption => ({
    key: defaultWalletKey(currency),
    label: defaultWalletLabel(currency),
    currency,
    walletId: null,
  });
  const currencies = new Set([...own.map(({ currency }) => currency), ...viewCurrencies]);
  const options = [...currencies].flatMap((currency) => [
    byDefault(currency),
    ...wallets
      .filter((wallet) => wallet.currency === currency && (!wallet.archived_at || ownKeys.includes(wallet.id)))
      .map((wallet) => ({ key: wallet.id, label: customWalletLabel(wallet), currency, walletId: wallet.id })),
  ]);
  // Wallets that were deleted, or have not arrived on this device yet.
  const unknown = own.flatMap(({ walletId, currency }) =>
    walletId && !options.some(({ key }) => key === walletId)
      ? [{ key: walletId, label: customWalletLabel({ name: 'محفظة', currency }), currency, walletId }]
      : [],
  );
  return [...unknown, ...options];
};

/**
 * The wallets that money can reach from `source`. `lockedToCurrency` is for recorded transfers, whose currencies stay.
 */
export const destinationsFor = (
  source: WalletTransferOption | undefined,
  options: readonly WalletTransferOption[],
  crossCurrencyEnabled: boolean,
  lockedToCurrency: string | undefined,
): WalletTransferOption[] => {
  if (!source) return [];
  const currency = lockedToCurrency ?? (crossCurrencyEnabled ? undefined : source.currency);
  return options.filter((option) => option.key !== source.key && (!currency || option.currency === currency));
};
