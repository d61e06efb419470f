import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { NonIdealState } from '#/components/NonIdealState';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { assuranceLevelsOf } from '#/library/session/assuranceLevels';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';

/** The props of all dialogs on the security page. */
export type DialogProps = {
  onClose: () => void;
  /** Called after a change, for the page to reload. */
  onSuccess: () => void;
};

/** The reason shown to operators when they must confirm a new factor by one that they have. */
export const TO_ADD_FACTOR = 'لتأكيد إضافة وسيلة تحقق';

/** Warns that the first second factor ends all sessions that were opened without one. */
export function OtherSessionsNote() {
  const [session] = useSupabaseSession();
  if (assuranceLevelsOf(session).nextLevel === 'aal2') return null;
  return (
    <Text testID="other-sessions-note" className="mt-4 text-sm text-typography-600">
      عند التفعيل ينتهي تسجيل الدخول على أجهزتك الأخرى، ويلزم الدخول فيها من جديد. لا يضيع شيء مما حُفظ عليها.
    </Text>
  );
}

export const BusyView = ({ text }: { text: string }) => (
  <View className="items-center gap-3 py-8">
    <Spinner size="large" />
    <Text className="text-typography-600">{text}</Text>
  </View>
);

type ResultProps = { title: string; text: string; onClose: () => void };

export const SuccessView = ({ title, text, onClose }: ResultProps) => (
  <NonIdealState
    variant="compact"
    direction="horizontal"
    icon={<Icon as={CircleCheck} className="size-10 text-success-700" />}
    title={title}
    subtitle={text}
    action={{ label: 'حسنًا', onPress: onClose, testID: 'dialog-done' }}
  />
);

export const FailureView = ({ text, onClose, onRetry }: Omit<ResultProps, 'title'> & { onRetry?: () => void }) => (
  <NonIdealState
    variant="compact"
    direction="horizontal"
    icon={<Icon as={CircleAlert} className="size-10 text-error-700" />}
    title="حدث خطأ"
    subtitle={text}
    action={onRetry ? { label: 'إعادة المحاولة', onPress: onRetry } : { label: 'إغلاق', onPress: onClose }}
    secondaryAction={onRetry && { label: 'إغلاق', onPress: onClose }}
  />
);
