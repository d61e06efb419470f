import { applyUpdate } from '#/library/installOrUpdate/applyUpdate';
import { createLogger } from '#/library/logging/createLogger';
import { giveUpInput, hasUnsavedInput } from '#/library/unsavedInput';
import { canLeaveForm } from '../forms/canLeaveForm';
import { showToast } from '../toast';

const logger = createLogger('updates');

export const UPDATE_NOT_STARTED = 'تعذّر بدء التحديث';

/**
 * The one way to apply an update: it starts the application anew, so whoever has typed something that is not saved is
 * asked first. False when they would rather go on with it.
 */
export const applyFoundUpdate = async (): Promise<boolean> => {
  if (!hasUnsavedInput()) await applyUpdate();
  else if (await canLeaveForm({ isDirty: true })) await giveUpInput(applyUpdate);
  else return false;
  return true;
};

/** The same where nothing else would tell that it failed. */
export const applyFoundUpdateOrTell = async (): Promise<void> => {
  try {
    await applyFoundUpdate();
  } catch (error) {
    logger.error('The update could not be started', error);
    showToast({ id: 'update', tone: 'error', text: UPDATE_NOT_STARTED });
  }
};
