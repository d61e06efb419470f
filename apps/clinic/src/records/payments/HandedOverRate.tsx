import { CrossCurrencyRateLine } from '#/records/money/rates/CrossCurrencyRateLine';
import { handedOverOf, type PaidRow } from './handedOver';

/** The rate at which money counts that was handed over in another currency. A correction keeps it. */
export function HandedOverRate({ row }: { row: PaidRow | null | undefined }) {
  const handedOver = row ? handedOverOf(row) : undefined;
  if (!handedOver?.rate) return null;
  return (
    <CrossCurrencyRateLine
      state={{ status: 'ok', rate: handedOver.rate }}
      fromCurrency={handedOver.currency}
      toCurrency={row?.currency}
      testID="handed-over-rate"
    />
  );
}
