import { parseISO } from 'date-fns';
import { View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { formatDaysAr } from '#/utils/arabicCounts';

const NEAR = new Map([
  [-1, 'أمس'],
  [0, 'اليوم'],
  [1, 'غدًا'],
]);

/** How far away a coming day is, in words. Of past days, only yesterday is worth a word. */
const describeDistance = (days: number, locale: string) =>
  NEAR.get(days) ?? (days > 0 ? `بعد ${formatDaysAr(days, locale)}` : undefined);

/** Names the day of the appointments beneath it. */
export function DayHeading({ date }: { /** As "2026-12-24". */ date: string }) {
  const { locale } = useLocale();
  const shortDate = useShortDate();
  const { days } = useToday().until(date);
  return (
    <View pointerEvents="none" className="h-9 flex-row items-center justify-between gap-3 bg-background-100 px-edge">
      <Text role="heading" numberOfLines={1} className="shrink font-semibold text-sm text-typography-700">
        {shortDate(parseISO(`${date}T12:00`), { withWeekday: true })}
      </Text>
      <Text className="text-typography-500 text-xs">{describeDistance(days, locale)}</Text>
    </View>
  );
}
