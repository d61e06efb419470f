/*
 * Fills the space of the console with a notice and one button, chosen by isEnrolled: an operator
 * with a second factor is asked to confirm it, one without is sent to the security settings to set
 * it up. Nothing here admits the operator; the notice stays until the parent stops rendering it.
 */
import { useRouter } from 'expo-router';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { requestStepUp } from '#/library/session/stepUp';

const shield = stateIcon(ShieldCheck);

/** Replaces the console until a second factor is given: whoever gets in can take over accounts. */
export function PlatformMfaRequired({ isEnrolled }: { isEnrolled: boolean }) {
  const router = useRouter();
  return (
    <View className="flex-1 items-center justify-center p-6">
      <NonIdealState
        icon={shield}
        title="هذا القسم يتطلّب التحقق بخطوتين"
        {...(isEnrolled
          ? {
              subtitle: 'أكّد هويتك للمتابعة إلى إدارة المنصّة.',
              action: {
                label: 'تأكيد الهوية',
                testID: 'platform-mfa-verify',
                // The result is discarded, so the parent has to learn of the confirmation
                // elsewhere.
                onPress: () => void requestStepUp({ reason: 'للدخول إلى إدارة المنصّة' }),
              },
            }
          : {
              subtitle: 'إدارة المنصّة غير متاحة بكلمة المرور وحدها. فعّل التحقق بخطوتين لحسابك ثم عد إلى هنا.',
              action: {
                label: 'تفعيل التحقق بخطوتين',
                testID: 'platform-mfa-enrol',
                onPress: () => router.push('/settings/security'),
              },
            })}
      />
    </View>
  );
}
