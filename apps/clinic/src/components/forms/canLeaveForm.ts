import { confirmAsync } from '#/library/confirmAsync';

/**
 * Asks before what was typed is lost. While it is being saved there is no answer yet: a saved form closes by itself,
 * and one that was refused stays to say why.
 */
export const canLeaveForm = ({ isSubmitting, isDirty }: { isSubmitting?: boolean; isDirty?: boolean }) => {
  if (isSubmitting) return false;
  if (!isDirty) return true;
  return confirmAsync({
    title: 'إغلاق دون حفظ؟',
    message: 'ما أدخلته في هذا النموذج لم يُحفظ بعد.',
    confirmLabel: 'إغلاق دون حفظ',
    cancelLabel: 'متابعة التعديل',
    isPlain: true,
  });
};
