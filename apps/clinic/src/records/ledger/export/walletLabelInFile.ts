import { currencyLongName } from '@quorvelane/domain/currencyNames';
import { isCustomWalletsEnabled$, resolveCustomWalletsEnabled } from '#/library/flags/featureFlags';
import { unnamedDefaultWalletLabelFor } from '#/records/money/wallets/unnamedDefaultWalletLabelFor';

/** A wallet's label in exported files. One without a name is the currency's default wallet. */
export const walletLabelInFile = (name: string | null | undefined, currency: string): string => {
  const currencyName = currencyLongName(currency, 'ar');
  return name
    ? `${name} (${currencyName})`
    : unnamedDefaultWalletLabelFor(currencyName, resolveCustomWalletsEnabled(isCustomWalletsEnabled$.peek()));
};
