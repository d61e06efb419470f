const DEFAULT_PREFIX = 'default:';

/**
 * A wallet's key in forms, filters and addresses is its id. A currency's default wallet has no row, and so no id: its
 * key is this prefix with the currency.
 */
export const defaultWalletKey = (currency: string): string => DEFAULT_PREFIX + currency;

export const walletKeyOf = (walletId: string | null | undefined, currency: string): string =>
  walletId || defaultWalletKey(currency);

export const parseWalletKey = (
  key: string,
): { kind: 'default'; currency: string } | { kind: 'custom'; walletId: string } =>
  key.startsWith(DEFAULT_PREFIX)
    ? { kind: 'default', currency: key.slice(DEFAULT_PREFIX.length) }
    : { kind: 'custom', walletId: key };

export const walletIdForKey = (key: string): string | null => {
  const wallet = parseWalletKey(key);
  return wallet.kind === 'custom' ? wallet.walletId : null;
};

export const walletKindOfId = (walletId: string | null | undefined): 'custom' | 'default' =>
  walletId ? 'custom' : 'default';

/** Adds the form's `wallet_key` to a stored row, unless its money is in a default wallet. */
export const withWalletKey = <Row extends { wallet_id?: string | null }>(row: Row): Row & { wallet_key?: string } =>
  row.wallet_id ? { ...row, wallet_key: row.wallet_id } : row;
