import { parseISO } from 'date-fns';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useShortDate } from '#/library/locale/useShortDate';
import { type DaySum, DaySumPill } from '../daySums/DaySumPill';

type Props = {
  /** As "2026-12-24"; null above unpaid rows. */
  day: string | null;
  /** Stands in place of the day. */
  title?: string;
  sum?: DaySum;
};

export const NOT_PAID_YET = 'لم تُدفع بعد';

/** The heading of a day's transactions, with their net total. */
export function MoneyDayHeading({ day, title, sum }: Props) {
  const shortDate = useShortDate();
  return (
    <View
      pointerEvents="box-none"
      className="min-h-9 flex-row items-center justify-between gap-3 bg-background-100 px-edge py-1"
    >
      <View pointerEvents="none" className="min-w-0 shrink">
        <Text role="heading" numberOfLines={1} className="font-semibold text-sm text-typography-700">
          {title ?? (day === null ? NOT_PAID_YET : shortDate(parseISO(`${day}T12:00`), { withWeekday: true }))}
        </Text>
      </View>
      {sum && <DaySumPill sum={sum} />}
    </View>
  );
}
