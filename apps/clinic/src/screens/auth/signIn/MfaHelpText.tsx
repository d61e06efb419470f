import { Linking, View } from 'react-native';
import { Button, ButtonText } from '../../../components/Button';
import { Text } from '../../../components/Text';
import { SUPPORT_EMAIL, SUPPORT_WHATSAPP } from '../../../library/environment/buildSettings';

const ways = [
  SUPPORT_WHATSAPP && {
    label: 'تواصل معنا عبر واتساب',
    address: `https://wa.me/${SUPPORT_WHATSAPP.replace(/\D/g, '')}`,
  },
  SUPPORT_EMAIL && { label: 'البريد الإلكتروني', address: `mailto:${SUPPORT_EMAIL}` },
].filter((way) => way !== '');

/** For whoever has lost their second factor. */
export const MfaHelpText = () => (
  <View className="mt-6 items-center">
    <Text className="text-center text-typography-500 text-xs">فقدت وسيلة التحقق أو تواجهك مشكلة في تسجيل الدخول؟</Text>
    <View className="flex-row items-center gap-1">
      {ways.map(({ label, address }, index) => (
        <View key={label} className="flex-row items-center gap-1">
          {index > 0 && <Text className="text-typography-500 text-xs">أو</Text>}
          <Button variant="link" size="xs" onPress={() => Linking.openURL(address)}>
            <ButtonText>{label}</ButtonText>
          </Button>
        </View>
      ))}
    </View>
  </View>
);
