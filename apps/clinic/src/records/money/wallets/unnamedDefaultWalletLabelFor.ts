import { DEFAULT_WALLET_LABEL } from '#/components/money/walletSelectItems';

/** Beside other wallets, the one that a currency has by itself must say that it is this one. */
export const unnamedDefaultWalletLabelFor = (currencyLabel: string, hasCustomWallets: boolean) =>
  hasCustomWallets ? `${DEFAULT_WALLET_LABEL} (${currencyLabel})` : `محفظة ${currencyLabel}`;
