import { currencyLongName } from '@quorvelane/domain/currencyNames';
import type { Enum } from '@quorvelane/domain/enums';
import { View } from 'react-native';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { Text } from '#/components/Text';

type Currency = Enum<'Currency'>;

type Props = {
  available: readonly Currency[];
  /** In the order in which they were chosen: the first is the clinic's default. */
  value: readonly Currency[];
  locale: string;
  onChange: (value: Currency[]) => void;
};

/** The currencies that a clinic works with; one at least. */
export function CurrencyChoice({ available, value, locale, onChange }: Props) {
  const [own] = value;
  const firstShown = available.find((currency) => value.includes(currency));
  return (
    <View className="gap-1">
      <QuickActionPills
        accessibilityLabel="العملات"
        pills={available.map((currency) => ({ value: currency, label: currencyLongName(currency, locale) }))}
        selectedValues={value}
        onSelectionChange={(chosen) => {
          if (chosen.length > 0) onChange(chosen as Currency[]);
        }}
        testID="onboarding-currencies"
      />
      {/* The pills keep their order, so the default isn't always the first chosen one in the row. */}
      {own && own !== firstShown ? (
        <Text className="text-typography-500 text-xs">{`الافتراضية الآن: ${currencyLongName(own, locale)}`}</Text>
      ) : null}
    </View>
  );
}
