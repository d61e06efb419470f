import { useRouter, useUnstableGlobalHref } from 'expo-router';
import { confirmAsync } from '#/library/confirmAsync';
import { createLogger } from '#/library/logging/createLogger';
import { dropExpiredSessionForReauth } from '#/library/session/dropExpiredSessionForReauth';
import { rememberPlace } from '#/library/session/placeAfterSignIn';

const logger = createLogger('ProfileMenu');

/** Goes to the sign-in after a confirmation. The clinic's data and changes that wait for upload stay on the device. */
export const usePromptReauth = () => {
  const router = useRouter();
  const place = useUnstableGlobalHref();
  return async () => {
    const isAgreed = await confirmAsync({
      title: 'انتهت صلاحية الجلسة',
      message:
        'مضى وقت طويل منذ آخر استخدام. لأمان حسابك، يلزمك تسجيل الدخول مجددًا. أي تغييرات غير مُزامنة ستُرفع بعد تسجيل الدخول.',
      confirmLabel: 'تسجيل الدخول',
      isDestructive: true,
      deletesNothing: true,
    });
    if (!isAgreed) return;
    rememberPlace(place);
    await dropExpiredSessionForReauth().catch((error) =>
      logger.error('Failed to clear the expired session before re-login', error),
    );
    router.replace('/auth/sign-in');
  };
};
