import { createLogger } from '../logging/createLogger';
import { KVStorage } from '../storage/KVStorage';

export const INCOMPLETE_WIPE_MESSAGE =
  'تعذّر إكمال مسح بيانات هذا الجهاز أثناء تسجيل الخروج، لذا قد تبقى بعض البيانات محفوظة عليه.';

const KEY = 'localWipeIncomplete';

const logger = createLogger('signOutNotice');
const storage = new KVStorage('signOutNotice');

/** Stores a note that the wipe is incomplete, for the signed-out screen to show. */
export const rememberIncompleteWipe = async () => {
  try {
    await storage.setItem(KEY, '1');
  } catch (error) {
    logger.warn(`could not record the incomplete wipe: ${error}`);
  }
};

/** Whether the note is stored; it is removed, so that the user is told once. */
export const takeIncompleteWipeNotice = async (): Promise<boolean> => {
  try {
    const isPresent = (await storage.getItem(KEY)) !== null;
    if (isPresent) await storage.removeItem(KEY);
    return isPresent;
  } catch (error) {
    logger.warn(`could not read the incomplete-wipe note: ${error}`);
    return false;
  }
};
