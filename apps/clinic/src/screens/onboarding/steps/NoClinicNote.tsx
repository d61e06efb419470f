import type { User } from '@supabase/auth-js';
import Info from 'lucide-react-native/icons/info';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { NoticeBox } from '#/components/NoticeBox';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { verifiedContactsOf } from './verifiedContacts';

type Props = { user: User | undefined; onUseOtherAccount: () => unknown };

/**
 * For owners and members who have just signed in with another number, address or Google account than usual: they find
 * themselves in a new account, and would believe their clinic lost, or open a second one.
 */
export function NoClinicNote({ user, onUseOtherAccount }: Props) {
  const { email, phone } = user ? verifiedContactsOf(user) : { email: null, phone: null };
  return (
    <NoticeBox tone="info" icon={Info} isOutlined testID="onboarding-no-clinic">
      <View className="items-start gap-1">
        <Text className="font-medium text-sm">لا توجد عيادة في هذا الحساب</Text>
        {phone ? (
          <PhoneNumber value={`+${phone}`} className="font-num text-typography-500 text-xs" />
        ) : (
          email && <SensitiveText className="text-typography-500 text-xs">{email}</SensitiveText>
        )}
        <Text className="text-typography-700 text-xs">
          من لديه عيادة يدخل إليها بالرقم أو البريد الإلكتروني أو حساب Google الذي اعتاد الدخول به.
        </Text>
        <Button
          variant="link"
          size="sm"
          className="px-0"
          testID="onboarding-other-account"
          onPress={() => void onUseOtherAccount()}
        >
          <ButtonText>الدخول بحساب آخر</ButtonText>
        </Button>
      </View>
    </NoticeBox>
  );
}
