import { View } from 'react-native';
import { StyledCurrency } from '../../../components/money/StyledCurrency';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { getFullName } from '../../../utils/getFullName';
import { mergeClasses } from '../../../utils/mergeClasses';
import { useInsightsFigures } from '../figures/useInsightsFigures';

/** Who paid the clinic most. */
export function TopPatients() {
  const { topPatients, currency } = useInsightsFigures();
  const { numberFormatter } = useLocale();
  if (topPatients.length === 0)
    return <Text className="my-auto py-8 text-center text-sm text-typography-500">لا توجد بيانات للمرضى</Text>;
  return topPatients.map((patient, index) => (
    <View
      key={patient.patient_id}
      className={mergeClasses(
        'flex-row flex-wrap items-center gap-x-3 py-1.5',
        index > 0 && 'border-outline-100 border-t',
      )}
    >
      <View className="shrink grow basis-32 flex-row items-center gap-2">
        <View className="size-6 shrink-0 items-center justify-center rounded-full bg-primary-100">
          <Text className="font-num-bold text-primary-800 text-xs">{numberFormatter.format(index + 1)}</Text>
        </View>
        <SensitiveText numberOfLines={1} className="shrink text-sm">
          {getFullName(patient) || 'مريض غير معروف'}
        </SensitiveText>
      </View>
      <View className="ms-auto shrink-0">
        <StyledCurrency amount={patient.total_paid} currency={currency} size="sm" bold />
      </View>
    </View>
  ));
}
