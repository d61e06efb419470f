/*
 * Shows a ring chart with a legend for one of three made-up sets of amounts, chosen by a toggle in
 * the panel header. The choice is a key into the table of sets, and each render adds a colour and
 * a formatted amount to the items of that set. A separate donut without items shows the empty
 * state.
 */
import FlaskConical from 'lucide-react-native/icons/flask-conical';
import { useState } from 'react';
import { View } from 'react-native';
import { DonutChart } from '#/components/charts/DonutChart';
import { RingWithLegend } from '#/components/charts/RingWithLegend';
import { useChartColors } from '#/components/charts/useChartColors';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { InsightPanel } from '#/components/panels/InsightPanel';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { Text } from '#/components/Text';

/**
 * Covers awkward input: a name too long for its line, a negative amount, and an icon on just one
 * entry.
 */
const FEW = [
  { name: 'التركيبات', value: 1200 },
  { name: 'أعمال مخبرية', value: 640, icon: FlaskConical },
  { name: 'خدمة طويلة الاسم جدًّا لا يتّسع لها السطر كلّه', value: 185_000 },
  { name: 'غير مصنف', value: -35_000 },
];
/**
 * Amounts fall steadily from 3000, 2000 and 1500 down to about 19.9 for the last, 6000 / 301,
 * which leaves a long tail of tiny shares.
 */
const MANY = Array.from({ length: 300 }, (_, index) => ({ name: `خدمة ${index + 1}`, value: 6000 / (index + 2) }));
const AMOUNTS = { few: FEW, many: MANY, none: [] };
/**
 * Each value must be a key of AMOUNTS; as const keeps them literal so that they fit the type of
 * the choice state.
 */
const CHOICES = [
  { value: 'few', label: 'بضعة' },
  { value: 'many', label: '٣٠٠' },
  { value: 'none', label: 'لا شيء' },
] as const;

export function ChartsSection() {
  const colorOf = useChartColors();
  const [choice, setChoice] = useState<keyof typeof AMOUNTS>('few');
  // Colours go by position, not by name, so the first item of each set gets the same colour.
  const items = AMOUNTS[choice].map((item, index) => ({
    ...item,
    color: colorOf(index),
    endText: <StyledCurrency amount={item.value} currency="SYP" size="sm" />,
  }));
  return (
    <View className="flex-row flex-wrap items-start gap-6">
      <View className="w-full max-w-[390px]">
        <InsightPanel
          title="النفقات"
          tooltip="ما صرفته العيادة في هذه الفترة"
          headerRight={
            <QuickActionPillSegmentedToggle
              accessibilityLabel="الأجزاء"
              value={choice}
              onChange={setChoice}
              options={CHOICES}
            />
          }
        >
          <RingWithLegend items={items}>
            <Text className="text-typography-500 text-xs">المجموع</Text>
          </RingWithLegend>
        </InsightPanel>
      </View>
      <DonutChart height={150} items={[]} />
    </View>
  );
}
