import { currencyLongName } from '@quorvelane/domain/currencyNames';
import { isCustomWalletsEnabled$, resolveCustomWalletsEnabled } from '#/library/flags/featureFlags';
import { unnamedDefaultWalletLabelFor } from '#/records/money/wallets/unnamedDefaultWalletLabelFor';

/** What a file calls a wallet; without a name it is the one that its currency has by itself. */
export const walletLabelInFile = (name: string | null | undefined, currency: string): string => {
  const currencyName = currencyLongName(currency, 'ar');
  return name
    ? `${name} (${currencyName})`
    : unnamedDefaultWalletLabelFor(currencyName, resolveCustomWalletsEnabled(isCustomWalletsEnabled$.peek()));
};
