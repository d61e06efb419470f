/*
 * Builds the functions that turn wallets and currencies into text, from the default wallet names,
 * the custom wallets flag and the currency formatter. A wallet with a name gets the currency in
 * brackets after it; a default wallet without one falls back to a general label.
 */
import { useMemo } from 'react';
import { useCurrencyFormatters } from '#/components/money/currencyOptions';
import { unnamedDefaultWalletLabelFor } from './unnamedDefaultWalletLabelFor';
import { useDefaultWalletNames } from './useDefaultWalletNames';
import { useCustomWalletsEnabled } from './walletGates';

/** The labels of wallets, the same on all screens. */
export const useWalletLabel = () => {
  const names = useDefaultWalletNames();
  const hasCustomWallets = useCustomWalletsEnabled();
  const { formatCurrencyNarrow } = useCurrencyFormatters();
  return useMemo(() => {
    // A currency for which the formatter gives no text is shown as its code.
    const currencyLabel = (currency: string) => formatCurrencyNarrow(currency) || currency;
    const named = (name: string, currency: string) => `${name} (${currencyLabel(currency)})`;
    const unnamedDefaultWalletLabel = (currency: string) =>
      unnamedDefaultWalletLabelFor(currencyLabel(currency), hasCustomWallets);
    return {
      currencyLabel,
      customWalletLabel: (wallet: { name: string | null; currency: string | null }) =>
        named(wallet.name ?? '', wallet.currency ?? ''),
      defaultWalletName: (currency: string) => names[currency],
      unnamedDefaultWalletLabel,
      defaultWalletLabel: (currency: string) => {
        const name = names[currency];
        // An empty name counts as none, so the label never starts with empty space before the
        // bracket.
        return name ? named(name, currency) : unnamedDefaultWalletLabel(currency);
      },
    };
  }, [names, hasCustomWallets, formatCurrencyNarrow]);
};
