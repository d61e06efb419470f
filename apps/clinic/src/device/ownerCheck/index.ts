/*
 * Asks the phone's own lock to confirm its owner, after finding out whether one is set up.
 */
import { authenticateAsync, getEnrolledLevelAsync, SecurityLevel } from 'expo-local-authentication';
import type { OwnerCheck } from './OwnerCheck';

export const confirmDeviceOwner: OwnerCheck = async (title) => {
  // A failed query is treated like a missing lock.
  const level = await getEnrolledLevelAsync().catch(() => SecurityLevel.NONE);
  if (level === SecurityLevel.NONE) return 'unavailable';
  try {
    const { success } = await authenticateAsync({
      promptMessage: title,
      promptSubtitle: 'استخدم بصمتك أو رمز قفل الجهاز',
      cancelLabel: 'إلغاء',
      disableDeviceFallback: false,
    });
    return success ? 'confirmed' : 'cancelled';
  } catch {
    // An error during the question must never pass for a confirmation.
    return 'cancelled';
  }
};
