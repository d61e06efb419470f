import { View } from 'react-native';
import { StyledCurrency } from '../../../components/money/StyledCurrency';
import { Text } from '../../../components/Text';

/** What a day brought in, less what went out. */
export type DaySum = {
  total: number;
  currency: string;
  /** Rows that are not in it: what they are worth in its currency is not known. */
  missing: number;
};

/** By day, as "2026-12-25", in the device's time zone. */
export type DaySums = ReadonlyMap<string, DaySum>;

/** Stands at the end of a day's heading. */
export const DaySumPill = ({ sum: { total, currency } }: { sum: DaySum }) => (
  <View className="flex-row items-baseline gap-1.5">
    <Text className="text-typography-500 text-xs">صافي اليوم</Text>
    <StyledCurrency amount={total} currency={currency} size="sm" signDisplay="always" />
  </View>
);
