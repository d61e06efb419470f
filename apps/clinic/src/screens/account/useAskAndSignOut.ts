import { confirm } from '../../device/confirm';
import { useSystemStatus } from '../../library/data/liveQueries';
import { useSignOutAndPurge } from '../../library/signOut/useSignOutAndPurge';
import { countChanges } from './countChanges';

/** Signs out and wipes the device, after a question that names what would be lost. */
export const useAskAndSignOut = () => {
  const { pendingUploadCount } = useSystemStatus();
  const signOut = useSignOutAndPurge();
  return async () => {
    const isAgreed = await confirm({
      title: 'تسجيل الخروج',
      message:
        pendingUploadCount > 0
          ? `على هذا الجهاز ${countChanges(pendingUploadCount)} لم تصل إلى الخادم بعد، وستُفقد إن خرجت الآن.`
          : 'ستُمسح بيانات العيادة من هذا الجهاز، وتبقى محفوظة على الخادم.',
      accept: 'مسح بيانات هذا الجهاز والخروج',
      refuse: 'إلغاء',
    });
    if (isAgreed) await signOut();
  };
};
