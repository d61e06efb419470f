import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { pricingUnitLabel } from '#/records/services/unitPricing';

type Props = {
  amount: number | null;
  currency: string | null;
  unit: string | null;
  kind: Parameters<typeof pricingUnitLabel>[1];
  /** For a service that is no longer offered. */
  isDimmed: boolean;
  unitTestID?: string;
};

/** The price of a service and its unit, such as "per tooth"; nothing for a service without a price. */
export const CataloguePrice = ({ amount, currency, unit, kind, isDimmed, unitTestID }: Props) => {
  const unitLabel = pricingUnitLabel(unit, kind);
  if (!amount) return null;
  return (
    <View className="items-end">
      <StyledCurrency
        amount={amount}
        currency={currency}
        sensitive={false}
        className={isDimmed ? 'text-typography-500' : undefined}
      />
      {unitLabel && (
        <Text testID={unitTestID} className="text-typography-500 text-xs">
          {unitLabel}
        </Text>
      )}
    </View>
  );
};
