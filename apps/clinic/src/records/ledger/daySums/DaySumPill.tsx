import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { WarningCaption } from '#/components/summary/WarningCaption';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { leftOutWarning } from './leftOutWarning';

/** The net total of a day: income less expenses. */
export type DaySum = {
  total: number;
  currency: string;
  /** The number of rows left out, because their value in `currency` is not recorded. */
  missing: number;
  /**
   * Whether patients deposited more or less credit than they used on that day. Then the cash that came in differs from
   * `total`.
   */
  isCreditApart: boolean;
};

/** By day, as "2026-12-25", in local time. */
export type DaySums = ReadonlyMap<string, DaySum>;

/** A day's total, at the end of its heading. */
export function DaySumPill({ sum: { total, currency, missing, isCreditApart } }: { sum: DaySum }) {
  const { numberFormatter } = useLocale();
  return (
    <View className="flex-row items-center gap-2">
      {missing > 0 && (
        <WarningCaption title="مجموع غير كامل" caption="غير كامل">
          {leftOutWarning(missing, numberFormatter.format)}
        </WarningCaption>
      )}
      {/* In wide windows, the explanation stands before the sum. */}
      <View className="items-end lg:flex-row-reverse lg:items-center lg:gap-3">
        <Text className="text-typography-500 text-xs">
          {'صافي اليوم '}
          <StyledCurrency amount={total} currency={currency} size="sm" signDisplay="exceptZero" />
        </Text>
        {isCreditApart && <Text className="text-typography-500 text-xs">الرصيد يُحسب عند استخدامه</Text>}
      </View>
    </View>
  );
}
