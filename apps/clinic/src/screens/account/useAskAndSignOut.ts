import { confirmAsync } from '../../library/confirmAsync';
import { useSystem } from '../../library/data/liveQueries';
import { useSignOutAndPurge } from '../../library/signOut/useSignOutAndPurge';
import { countChanges } from './countChanges';

/** Signs out and wipes the device, after a question that names what would be lost. */
export const useAskAndSignOut = () => {
  const { sendPendingChanges } = useSystem();
  const signOut = useSignOutAndPurge();
  return async () => {
    const pendingUploadCount = await sendPendingChanges();
    const isAgreed = await confirmAsync({
      title: 'تسجيل الخروج',
      message:
        pendingUploadCount > 0
          ? `على هذا الجهاز ${countChanges(pendingUploadCount)} لم تصل إلى الخادم بعد، وستُفقد إن خرجت الآن.`
          : 'ستُمسح بيانات العيادة من هذا الجهاز، وتبقى محفوظة على الخادم.',
      confirmLabel: 'مسح بيانات هذا الجهاز والخروج',
      isDestructive: true,
    });
    if (isAgreed) await signOut();
  };
};
