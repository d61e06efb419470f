import { isThisYear, parseISO } from 'date-fns';
import { View } from 'react-native';
import { StyledCurrency } from '../../../components/money/StyledCurrency';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import type { DaySum } from './daySum';

type Props = {
  /** As "2026-12-24"; null above what is only due. */
  day: string | null;
  sum?: DaySum;
};

/** Names the day of the money beneath it, and what was left of it. */
export function DayHeading({ day, sum }: Props) {
  const { fullDateFormatter, dayFormatter, dayMonthFormatter } = useLocale();
  const nameOf = (date: Date) =>
    isThisYear(date)
      ? `${dayFormatter.format(date)} ${dayMonthFormatter.format(date)}`
      : fullDateFormatter.format(date);
  return (
    <View pointerEvents="box-none" className="h-8 flex-row items-center justify-between gap-3 bg-background-100 px-4">
      <Text
        role="heading"
        aria-level={3}
        numberOfLines={1}
        className="shrink font-semibold text-sm text-typography-700"
      >
        {day === null ? 'مستحقة ولم تُدفع' : nameOf(parseISO(`${day}T12:00`))}
      </Text>
      {sum && (
        <Text className="text-typography-500 text-xs">
          {'صافي اليوم '}
          <StyledCurrency amount={sum.total} currency={sum.currency} size="sm" signDisplay="exceptZero" />
        </Text>
      )}
    </View>
  );
}
