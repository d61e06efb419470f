/*
 * Shows how often each service was begun, as a ring with the number of treatments in the middle.
 * It is built on `RingWithLegend` directly, because `MoneyShares` would format the counts as
 * money.
 */
import { RingWithLegend } from '#/components/charts/RingWithLegend';
import { useChartColors } from '#/components/charts/useChartColors';
import { useFirstParts } from '#/components/charts/useFirstParts';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTreatmentCount } from '#/records/treatments/formatTreatmentCount';
import { useInsightsFigures } from '../figures/useInsightsFigures';

/** The services that were begun most often. */
export function MostPerformedTreatmentTypes() {
  const { mostPerformedTypes } = useInsightsFigures();
  const { amountFormatter } = useLocale();
  const colorOf = useChartColors();
  const parts = mostPerformedTypes.map(({ treatment_type_name, treatment_count }, index) => ({
    name: treatment_type_name || 'غير معروف',
    value: Number(treatment_count ?? 0),
    color: colorOf(index),
  }));
  // The legend texts are added after merging, so the merged part gets one with its summed count.
  // The total in the middle is taken from these items too: parts of 5 and 3 with 2 merged show 10.
  const items = useFirstParts(parts, 'خدمات أخرى').map((part) => ({
    ...part,
    endText: <Text className="font-num-bold text-sm">{formatTreatmentCount(part.value, amountFormatter.format)}</Text>,
  }));
  return (
    <RingWithLegend items={items}>
      {items.length > 0 && (
        <>
          <Text className="font-num-bold text-xl">
            {amountFormatter.format(items.reduce((sum, { value }) => sum + value, 0))}
          </Text>
          <Text className="text-typography-500 text-xs">معالجة</Text>
        </>
      )}
    </RingWithLegend>
  );
}
