import { useRouter, useUnstableGlobalHref } from 'expo-router';
import { confirmAsync } from '#/library/confirmAsync';
import { rememberPlace } from '#/library/session/placeAfterSignIn';

/**
 * Goes to the sign-in after a confirmation. The clinic's data and changes that wait for upload stay on the device, and
 * so does the ended session: without a network nobody can sign in, but the next start opens the clinic again.
 */
export const usePromptReauth = () => {
  const router = useRouter();
  const place = useUnstableGlobalHref();
  return async () => {
    const isAgreed = await confirmAsync({
      title: 'انتهت صلاحية الجلسة',
      message: 'يلزم تسجيل الدخول مجددًا ليُرسل هذا الجهاز ما حُفظ عليه ويصله ما حفظه الآخرون. لن يُمسح منه شيء.',
      confirmLabel: 'تسجيل الدخول',
    });
    if (!isAgreed) return;
    rememberPlace(place);
    router.replace('/auth/sign-in');
  };
};
