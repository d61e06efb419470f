/*
 * Shows the treatment counts of the insights figures as a ring with a legend, or an empty state
 * when the total is zero. The segments come from the three status columns, while the number in the
 * middle is the separate total column.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { View } from 'react-native';
import { RingWithLegend } from '#/components/charts/RingWithLegend';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useInsightsFigures } from '../figures/useInsightsFigures';

/**
 * `as const` keeps the column names literal, so that they can index the figures below. On equal
 * counts this order decides, since the sort is stable.
 */
const STATUSES = [
  { column: 'upcoming_count', name: 'قادمة', color: '#3b82f6' },
  { column: 'ongoing_count', name: 'جارية', color: '#f59e0b' },
  { column: 'done_count', name: 'مكتملة', color: '#10b981' },
] as const;

/** How far the treatments of the period have come. */
export function TreatmentStats() {
  const { treatmentStats } = useInsightsFigures();
  const { amountFormatter } = useLocale();
  const total = Number(treatmentStats.total_count);
  if (total === 0) {
    return (
      <View className="grow justify-center">
        <NonIdealState
          variant="compact"
          icon={stateIcon(ClipboardList)}
          title="لا توجد معالجات"
          subtitle="لم يتم تسجيل أي معالجات خلال هذه الفترة"
        />
      </View>
    );
  }
  // Statuses without treatments are left out and the largest comes first: counts of 0, 3 and 5
  // give two items, 5 and then 3.
  const items = STATUSES.map(({ column, ...status }) => ({ ...status, value: Number(treatmentStats[column] ?? 0) }))
    .filter(({ value }) => value > 0)
    .sort((one, other) => other.value - one.value)
    .map((item) => ({
      ...item,
      endText: <Text className="font-num text-sm">{amountFormatter.format(item.value)}</Text>,
    }));
  return (
    <RingWithLegend items={items}>
      <Text className="font-num-bold text-2xl text-primary-700">{amountFormatter.format(total)}</Text>
      <Text className="text-typography-500 text-xs">إجمالي</Text>
    </RingWithLegend>
  );
}
