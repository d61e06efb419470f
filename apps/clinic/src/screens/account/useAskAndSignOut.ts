import { confirmAsync } from '../../library/confirmAsync';
import { useSystem } from '../../library/data/liveQueries';
import { useSignOutAndPurge } from '../../library/signOut/useSignOutAndPurge';
import { forReader, gendered } from '../../library/user/gendered';
import { useReaderGender } from '../../library/user/useReaderGender';
import { countChanges } from './countChanges';

const SURE = gendered('هل أنت متأكد من رغبتك في تسجيل الخروج؟', 'هل أنتِ متأكدة من رغبتك في تسجيل الخروج؟');

type Options = {
  /** For people who can only leave: they are asked just when something would be lost. */
  isOnlyWayOut?: boolean;
};

/** Signs out and wipes the device, after a question that names what would be lost. */
export const useAskAndSignOut = ({ isOnlyWayOut = false }: Options = {}) => {
  const { sendPendingChanges } = useSystem();
  const signOut = useSignOutAndPurge();
  const gender = useReaderGender();
  return async () => {
    const pendingUploadCount = await sendPendingChanges();
    if (isOnlyWayOut && pendingUploadCount === 0) return signOut();
    const consequence =
      pendingUploadCount > 0
        ? `لم يصل إلى الخادم بعد: ${countChanges(pendingUploadCount)} على هذا الجهاز. سيضيع ذلك نهائيًا إن خرجت الآن.`
        : 'ستُمسح بيانات العيادة من هذا الجهاز، وتبقى محفوظة على الخادم.';
    const isAgreed = await confirmAsync({
      title: 'تسجيل الخروج',
      message: `${forReader(SURE, gender)}\n${consequence}`,
      confirmLabel: 'مسح بيانات هذا الجهاز والخروج',
      isDestructive: true,
    });
    if (isAgreed) await signOut();
    return undefined;
  };
};
