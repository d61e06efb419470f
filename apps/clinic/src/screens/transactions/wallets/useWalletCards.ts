/*
 * Joins the wallet totals, the clinic's own wallets, the currency order and the labels into the
 * cards that `buildWalletCards` makes. The error and the refresh function come from the totals
 * alone.
 */
import { useMemo } from 'react';
import { useCurrencyCardRank } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { useCustomWallets } from '#/records/money/wallets/useCustomWallets';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { useWalletTotals } from '#/records/money/walletTotals/useWalletTotals';
import { buildWalletCards } from './buildWalletCards';

/** The clinic's wallets with their amounts; `cards` is undefined until these are known. */
export const useWalletCards = (asked: Parameters<typeof useWalletTotals>[0]) => {
  const { sums, error, refresh } = useWalletTotals(asked);
  const { wallets: customWallets, isLoading } = useCustomWallets();
  const currencyCardRank = useCurrencyCardRank();
  const { defaultWalletLabel, customWalletLabel } = useWalletLabel();
  const cards = useMemo(() => {
    // Built before the custom wallets have loaded, the cards would show their money under the
    // fallback name and leave out wallets without rows.
    if (!sums || isLoading) return undefined;
    return buildWalletCards({
      ...sums,
      customWallets,
      currencyCardRank,
      defaultTitle: defaultWalletLabel,
      customTitle: customWalletLabel,
    });
  }, [sums, isLoading, customWallets, currencyCardRank, defaultWalletLabel, customWalletLabel]);
  return { cards, customWallets, error, refresh };
};
