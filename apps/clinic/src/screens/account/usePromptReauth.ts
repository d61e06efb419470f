import { useRouter, useUnstableGlobalHref } from 'expo-router';
import { confirmAsync } from '#/library/confirmAsync';
import { createLogger } from '#/library/logging/createLogger';
import { dropExpiredSessionForReauth } from '#/library/session/dropExpiredSessionForReauth';
import { rememberPlace } from '#/library/session/placeAfterSignIn';

const logger = createLogger('ProfileMenu');

/** Leads to the sign-in once the user agrees. The clinic's data and what waits in it stay on the device. */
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
