const DEFAULT_PREFIX = 'default:';

/**
 * Names a wallet in forms, filters and addresses: the id of one that the clinic made, or, for the one that each
 * currency has by itself and that has no row, this prefix with the currency.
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

/** A row as its form takes it: with the wallet it lies in, where that is one of the clinic's own. */
export const withWalletKey = <Row extends { wallet_id?: string | null }>(row: Row): Row & { wallet_key?: string } =>
  row.wallet_id ? { ...row, wallet_key: row.wallet_id } : row;
