/*
 * Asks before files are freed, runs the freeing and reports how it ended. `askToFree` opens the
 * question, and its destructive button starts `free`, which calls the given `evict`. `isEvicting`
 * stays true until `evict` settles, whether it succeeds or fails.
 */
import { useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { CANCEL } from '#/library/confirmAsync';
import { formatBytes } from '#/library/files/formatBytes';
import type { StorageSlice, StorageTarget } from '#/library/files/storage/buildStorageReport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';

const logger = createLogger('storage');

const OK = [{ text: 'حسناً' }];

/** What freeing each kind of files means for the user. */
const CONSEQUENCES: Readonly<Record<StorageTarget['kind'], string>> = {
  renditions:
    'هذه نسخ يُنشئها التطبيق تلقائياً لعرض الصور بسرعة، ويُعاد إنشاؤها عند فتح الصورة مرة أخرى. الملفات الأصلية والنسخ المحفوظة في السحابة لا تتأثر.',
  cache:
    'النسخ المحفوظة في السحابة لن تتأثر، وسيُعاد تنزيل أي ملف عند فتحه مرة أخرى.\n\nالملفات التي فعّلت فيها خيار "إبقاء الملف متاحاً دون إنترنت" لن تُحذف، وكذلك الملفات التي لم تُرفع بعد.',
};

/** Frees a slice of the report after a confirmation. `evict` resolves with the number of freed bytes. */
export const useFreeing = (evict: (target: StorageTarget) => Promise<number>) => {
  const { locale } = useLocale();
  const { trackEvent } = useTracking();
  const alert = useAlert();
  const [isEvicting, setIsEvicting] = useState(false);

  // Turns a failure of `evict` into a log entry and an alert, which is why the button can start it
  // with `void`.
  const free = async (target: StorageTarget) => {
    setIsEvicting(true);
    try {
      const freedBytes = await evict(target);
      trackEvent('storage:cleared', { tier: target.kind, freedBytes });
      // Names the amount that `evict` returned, which can differ from the one in the question.
      alert('تم الإفراغ', `تم تحرير ${formatBytes(freedBytes, locale)} من هذا الجهاز.`, OK);
    } catch (error) {
      logger.error('The files could not be cleared away', error);
      alert('تعذّر الإفراغ', 'حدث خطأ أثناء إفراغ الملفات المحفوظة مؤقتاً.', OK);
    } finally {
      setIsEvicting(false);
    }
  };

  const askToFree = ({ label, bytes, target }: StorageSlice) => {
    // A slice without a target can't be freed, so there is nothing to ask.
    if (!target) return;
    // Uses the size in the report: two files of 10 MiB give 20.0 م.ب.
    const promise = `سيتم تحرير ${formatBytes(bytes, locale)} من هذا الجهاز.`;
    alert(`إفراغ: ${label}`, `${promise}\n\n${CONSEQUENCES[target.kind]}`, [
      { text: CANCEL, style: 'cancel' },
      { text: 'إفراغ', style: 'destructive', onPress: () => void free(target) },
    ]);
  };

  return { isEvicting, askToFree };
};
