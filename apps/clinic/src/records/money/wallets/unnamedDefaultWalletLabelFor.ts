import { DEFAULT_WALLET_LABEL } from '#/components/money/walletSelectItems';

/**
 * What a currency's default wallet is called without a name. Beside custom wallets, it must say that it is the default.
 */
export const unnamedDefaultWalletLabelFor = (currencyLabel: string, hasCustomWallets: boolean) =>
  hasCustomWallets ? `${DEFAULT_WALLET_LABEL} (${currencyLabel})` : `محفظة ${currencyLabel}`;
