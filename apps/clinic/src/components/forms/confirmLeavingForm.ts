import { confirmAsync } from '../../library/confirmAsync';

/** Asks before what was typed is lost. */
export const confirmLeavingForm = () =>
  confirmAsync({
    title: 'إغلاق دون حفظ؟',
    message: 'ما أدخلته في هذا النموذج لم يُحفظ بعد.',
    confirmLabel: 'إغلاق دون حفظ',
    cancelLabel: 'متابعة التعديل',
    isDestructive: true,
  });
