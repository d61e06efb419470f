import { useRouter } from 'expo-router';
import { confirmAsync } from '../../library/confirmAsync';
import { createLogger } from '../../library/logging/createLogger';
import { dropExpiredSessionForReauth } from '../../library/session/dropExpiredSessionForReauth';

const logger = createLogger('ProfileMenu');

/** Leads to the sign-in once the user agrees. The clinic's data and what waits in it stay on the device. */
export const usePromptReauth = () => {
  const router = useRouter();
  return async () => {
    const isAgreed = await confirmAsync({
      title: 'انتهت صلاحية الجلسة',
      message:
        'مضى وقت طويل منذ آخر استخدام. لأمان حسابك، يلزمك تسجيل الدخول مجددًا. أي تغييرات غير مُزامنة ستُرفع بعد تسجيل الدخول.',
      confirmLabel: 'تسجيل الدخول',
      isDestructive: true,
    });
    if (!isAgreed) return;
    await dropExpiredSessionForReauth().catch((error) =>
      logger.error('Failed to clear the expired session before re-login', error),
    );
    router.replace('/auth/sign-in');
  };
};
