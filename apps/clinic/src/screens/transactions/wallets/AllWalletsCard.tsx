/*
 * Adds up the wallet cards into one amount in a currency that the member picks. The totals are
 * first summed by currency, then handed to the conversion hook with the chosen currency as target,
 * and the result is drawn by the same WalletAmountCard as a single wallet. The caption about
 * conversion appears only when some money really had to be converted.
 */
import { isZeroAtDisplayPrecision } from '@quorvelane/domain/currencies';
import { useMemo } from 'react';
import { useOrganization } from '#/library/user/organizationContext';
import { ConvertedCaption } from '#/records/money/rates/convertedTotals/ConvertedCaption';
import { DisplayCurrencyMenu } from '#/records/money/rates/convertedTotals/DisplayCurrencyMenu';
import { useConversionDisplayCurrency } from '#/records/money/rates/convertedTotals/useConversionDisplayCurrency';
import { useConvertCurrencyTotals } from '#/records/money/rates/convertedTotals/useConvertCurrencyTotals';
import type { WalletCard } from './buildWalletCards';
import { WalletAmountCard } from './WalletAmountCard';

/** All that the clinic has, as one amount by today's rates. */
export function AllWalletsCard({ cards }: { cards: readonly WalletCard[] }) {
  const { organizationId } = useOrganization();
  const [currency, setCurrency] = useConversionDisplayCurrency();
  const totals = useMemo(() => {
    // Several wallets can share a currency, so they are merged before conversion: 150 USD, 70 USD
    // and 30 EUR become 220 USD and 30 EUR.
    const sums = new Map<string, number>();
    for (const card of cards) sums.set(card.currency, (sums.get(card.currency) ?? 0) + card.total);
    return [...sums].map(([code, total]) => ({ currency: code, total }));
  }, [cards]);
  // A foreign total that would show as zero does not count: 220 USD with 0 EUR, shown in USD, gets
  // no caption.
  const isConverted = totals.some((sum) => sum.currency !== currency && !isZeroAtDisplayPrecision(sum.total));
  const { total, pendingConversions, ...doubts } = useConvertCurrencyTotals({
    organizationId,
    totals,
    target: currency,
    enabled: true,
  });
  return (
    <WalletAmountCard
      title="كل المحافظ"
      accessory={
        <DisplayCurrencyMenu selectedCurrency={currency} onChange={setCurrency} testID="all-wallets-currency" />
      }
      // Shown only when all rates are read: until then the sum lacks some wallets.
      amount={pendingConversions > 0 ? undefined : total}
      currency={currency}
      testID="all-wallets-card"
    >
      {isConverted && <ConvertedCaption {...doubts} />}
    </WalletAmountCard>
  );
}
