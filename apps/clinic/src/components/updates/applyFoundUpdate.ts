import { applyUpdate } from '#/library/installOrUpdate/applyUpdate';
import { createLogger } from '#/library/logging/createLogger';
import { giveUpInput, hasUnsavedInput, tellWhereInputIs } from '#/library/unsavedInput';
import { canLeaveForm } from '../forms/canLeaveForm';
import { showToast } from '../toast';

const logger = createLogger('updates');

export const UPDATE_NOT_STARTED = 'تعذّر بدء التحديث';

/**
 * The only way to apply an update. That restarts the application, so users with unsaved input are asked first; resolves
 * to false if they decline.
 */
export const applyFoundUpdate = async (): Promise<boolean> => {
  if (!hasUnsavedInput()) await applyUpdate();
  else if (await canLeaveForm({ isDirty: true })) await giveUpInput(applyUpdate);
  else {
    tellWhereInputIs();
    return false;
  }
  return true;
};

/** Applies an update, and shows a toast if that fails. */
export const applyFoundUpdateOrTell = async (): Promise<void> => {
  try {
    await applyFoundUpdate();
  } catch (error) {
    logger.error('The update could not be started', error);
    showToast({ id: 'update', tone: 'error', text: UPDATE_NOT_STARTED });
  }
};
