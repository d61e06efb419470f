import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { WarningCaption } from '#/components/summary/WarningCaption';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { sayLeftOut } from './sayLeftOut';

/** What a day brought in, less what went out. */
export type DaySum = {
  total: number;
  currency: string;
  /** Rows that are not in it: what they are worth in its currency is not known. */
  missing: number;
  /** Not all credit that came in was also used on that day, or more was: the drawer has another difference. */
  isCreditApart: boolean;
};

/** By day, as "2026-12-25", in the device's time zone. */
export type DaySums = ReadonlyMap<string, DaySum>;

/** Stands at the end of a day's heading. */
export function DaySumPill({ sum: { total, currency, missing, isCreditApart } }: { sum: DaySum }) {
  const { numberFormatter } = useLocale();
  return (
    <View className="flex-row items-center gap-2">
      {missing > 0 && (
        <WarningCaption title="مجموع غير كامل" caption="غير كامل">
          {sayLeftOut(missing, numberFormatter.format)}
        </WarningCaption>
      )}
      <View className="items-end">
        <Text className="text-typography-500 text-xs">
          {'صافي اليوم '}
          <StyledCurrency amount={total} currency={currency} size="sm" signDisplay="exceptZero" />
        </Text>
        {isCreditApart && <Text className="-mt-1 text-typography-500 text-xs">الرصيد يُحسب عند استخدامه</Text>}
      </View>
    </View>
  );
}
