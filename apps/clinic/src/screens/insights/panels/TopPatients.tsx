/*
 * Draws a ranking of patients from the insights figures, or a line of text when there are none.
 * The rows appear in the order the hook delivers them: nothing is sorted or cut here, so rank and
 * order both depend on that list.
 */
import { View } from 'react-native';
import { PartRow } from '#/components/charts/PartRow';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { getFullName } from '#/utils/getFullName';
import { useInsightsFigures } from '../figures/useInsightsFigures';

/** Who paid the clinic most. */
export function TopPatients() {
  const { topPatients, currency } = useInsightsFigures();
  const { numberFormatter } = useLocale();
  // An empty list has no row to draw, so this text stands in for the whole panel.
  if (topPatients.length === 0)
    return <Text className="my-auto py-8 text-center text-sm text-typography-500">لا توجد بيانات للمرضى</Text>;
  // The rank is the position plus one: index 0 shows 1. Equal sums still get different ranks.
  return topPatients.map((patient, index) => (
    <PartRow
      key={patient.patient_id}
      isFirst={index === 0}
      endText={<StyledCurrency amount={patient.total_paid} currency={currency} size="sm" bold />}
    >
      <View className="size-6 shrink-0 items-center justify-center rounded-full bg-primary-100">
        <Text className="font-num-bold text-primary-800 text-xs">{numberFormatter.format(index + 1)}</Text>
      </View>
      <SensitiveText numberOfLines={1} className="shrink text-sm">
        {getFullName(patient) || 'مريض غير معروف'}
      </SensitiveText>
      <NamesakeNumber number={patient.patient_number} />
    </PartRow>
  ));
}
