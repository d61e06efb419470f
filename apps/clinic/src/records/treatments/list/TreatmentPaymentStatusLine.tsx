import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { StyledCurrency } from '../../../components/money/StyledCurrency';
import { Text } from '../../../components/Text';
import type { TreatmentPaymentState } from '../../money/treatmentPaymentState';

type Props = { state: TreatmentPaymentState; currency: string | null };

/** Whether a treatment is paid, and if not, what is left. */
export function TreatmentPaymentStatusLine({ state, currency }: Props) {
  switch (state.state) {
    case 'unpaid':
      return <Text className="text-error-600 text-xs">غير مدفوعة</Text>;
    case 'partially-paid':
      return (
        <Text className="text-typography-500 text-xs">
          {'باقٍ '}
          <StyledCurrency amount={state.remaining} currency={currency} size="xs" variant="negative" bold />
        </Text>
      );
    case 'fully-paid':
      return <Text className="text-typography-500 text-xs">مدفوعة بالكامل</Text>;
    case 'overpaid':
      return (
        <View className="flex-row items-center gap-1">
          <Icon as={TriangleAlert} className="size-3.5 text-warning-700" />
          <Text className="text-warning-700 text-xs">
            {'مدفوع '}
            <StyledCurrency amount={state.excess} currency={currency} size="xs" variant="warning" bold />
            {' زيادة'}
          </Text>
        </View>
      );
  }
}
