import { DEFAULT_WALLET_LABEL } from '#/components/money/walletSelectItems';

/**
 * The label of a currency's default wallet without a name. If there are custom wallets, it says that it is the default.
 */
export const unnamedDefaultWalletLabelFor = (currencyLabel: string, hasCustomWallets: boolean) =>
  hasCustomWallets ? `${DEFAULT_WALLET_LABEL} (${currencyLabel})` : `محفظة ${currencyLabel}`;
