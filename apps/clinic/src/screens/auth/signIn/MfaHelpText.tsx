import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { openSupport } from '#/components/support/openSupport';
import { supportWays, WHOM_TO_ASK } from '#/components/support/supportWays';
import { Text } from '#/components/Text';

/** Ways to reach the support, for users who have lost their second factor. */
export const MfaHelpText = () => (
  <View className="mt-6 items-center">
    <Text className="text-center text-typography-500 text-xs">فقدت وسيلة التحقق أو تواجهك مشكلة في تسجيل الدخول؟</Text>
    {supportWays.length === 0 && <Text className="text-center text-typography-500 text-xs">{WHOM_TO_ASK}</Text>}
    <View className="flex-row items-center gap-1">
      {supportWays.map(({ label, address }, index) => (
        <View key={label} className="flex-row items-center gap-1">
          {index > 0 && <Text className="text-typography-500 text-xs">أو</Text>}
          <Button variant="link" size="xs" onPress={() => openSupport(address)}>
            <ButtonText>{label}</ButtonText>
          </Button>
        </View>
      ))}
    </View>
  </View>
);
