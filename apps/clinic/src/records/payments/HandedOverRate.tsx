import { View } from 'react-native';
import { CrossCurrencyRateLine } from '#/records/money/rates/CrossCurrencyRateLine';
import { handedOverOf, type PaidRow } from './handedOver';

/** The rate at which money counts that was handed over in another currency. A correction keeps it. */
export function HandedOverRate({ row }: { row: PaidRow | null | undefined }) {
  const handedOver = row ? handedOverOf(row) : undefined;
  if (!handedOver?.rate) return null;
  return (
    <View className="mb-3">
      <CrossCurrencyRateLine
        state={{ status: 'ok', rate: handedOver.rate }}
        fromCurrency={handedOver.currency}
        toCurrency={row?.currency}
        testID="handed-over-rate"
      />
    </View>
  );
}
