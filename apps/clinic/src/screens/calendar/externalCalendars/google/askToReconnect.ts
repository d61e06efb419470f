import { showAlert } from '#/device/alert';

/** Says why the calendars no longer change, and what helps. */
export const askToReconnect = (connect: () => void) =>
  showAlert('فُقد الارتباط بتقويم Google الخاص بك', 'فشلت آخر محاولة لمزامنة تقويم Google، يُرجى منح الإذن مرة أخرى', [
    { text: 'إعادة الاتصال', style: 'default', onPress: connect },
    // Without it the phones' own dialog leaves no other way.
    { text: 'إلغاء', style: 'cancel' },
  ]);
