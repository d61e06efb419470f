/*
 * Heads a day's money with the name of the day and, if given, its sum. A sum from which some
 * payments are missing is shown with a warning that explains the gap.
 */
import { isThisYear, parseISO } from 'date-fns';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { ResponsiveTooltip, ResponsiveTooltipText } from '../../../components/layers/ResponsiveTooltip';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { type DaySum, DaySumPill } from '../daySums/DaySumPill';

type Props = {
  /** As "2026-12-24"; null above what is only due. */
  day: string | null;
  /**
   * Left out, no sum is shown. Its `missing` decides between the plain pill and the one with a
   * warning.
   */
  sum?: DaySum;
};

/** Names the day of the money beneath it, and says what was left of it. */
export function DayHeading({ day, sum }: Props) {
  const { fullDateFormatter, dayFormatter, dayMonthFormatter } = useLocale();
  // A date in the current year is named by weekday, day and month; other years use the full date.
  // The day is parsed at noon local time, as "2026-12-24T12:00", which keeps it well away from
  // midnight, where a shift of an hour could change the date.
  const nameOf = (date: Date) =>
    isThisYear(date)
      ? `${dayFormatter.format(date)} ${dayMonthFormatter.format(date)}`
      : fullDateFormatter.format(date);
  return (
    <View pointerEvents="box-none" className="h-9 flex-row items-center justify-between gap-3 bg-background-100 px-4">
      <View pointerEvents="none" className="min-w-0 shrink">
        <Text role="heading" aria-level={3} numberOfLines={1} className="font-semibold text-sm text-typography-700">
          {day === null ? 'لم تُدفع بعد' : nameOf(parseISO(`${day}T12:00`))}
        </Text>
      </View>
      {sum && (sum.missing > 0 ? <IncompleteSum sum={sum} /> : <DaySumPill sum={sum} />)}
    </View>
  );
}

/**
 * The pill still shows the incomplete sum. The extra icon is drawn by the trigger only in
 * `tooltip` mode.
 */
const IncompleteSum = ({ sum }: { sum: DaySum }) => (
  <ResponsiveTooltip
    title="صافي اليوم غير كامل"
    iconComponent={TriangleAlert}
    iconClassName="text-warning-700"
    trigger={(props, { mode }) => (
      <View {...props} className="flex-row items-center gap-1.5">
        <DaySumPill sum={sum} />
        {mode === 'tooltip' && <Icon as={TriangleAlert} className="size-3.5 text-warning-700" />}
      </View>
    )}
  >
    <ResponsiveTooltipText>بعض دفعات هذا اليوم غير محتسبة لعدم توفّر مبلغها بهذه العملة</ResponsiveTooltipText>
  </ResponsiveTooltip>
);
