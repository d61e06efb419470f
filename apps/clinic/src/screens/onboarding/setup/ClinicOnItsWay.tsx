import { View } from 'react-native';
import { Spinner } from '../../../components/Spinner';
import { Text } from '../../../components/Text';

/** Instead of a step that writes into a clinic which hasn't come yet. */
export const ClinicOnItsWay = () => (
  <View role="status" testID="onboarding-clinic-on-its-way" className="grow items-center justify-center gap-3 py-10">
    <Spinner />
    <Text className="text-center font-medium">بيانات العيادة في طريقها إلى هذا الجهاز</Text>
    <Text className="text-center text-sm text-typography-500">
      قد يستغرق ذلك بضع دقائق في عيادة كبيرة. ستظهر هذه الخطوة حين تصل، ويمكن تخطّيها والعودة إليها من الإعدادات.
    </Text>
  </View>
);
