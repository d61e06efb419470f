import { showAlert } from '#/device/alert';

/** Explains that the link to Google is lost, and offers to reconnect. */
export const askToReconnect = (connect: () => void) =>
  showAlert('فُقد الارتباط بتقويم Google الخاص بك', 'فشلت آخر محاولة لمزامنة تقويم Google، يُرجى منح الإذن مرة أخرى', [
    { text: 'إعادة الاتصال', style: 'default', onPress: connect },
    // Without this button, the native dialog of phones couldn't be dismissed.
    { text: 'إلغاء', style: 'cancel' },
  ]);
