import { reload } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';
import { bundles } from './channels';

const logger = createLogger('applyUpdate');

/** Restarts the application with the bundle that was downloaded last. */
export const restartApplication = async (): Promise<void> => {
  try {
    await bundles.reload();
  } catch (error) {
    logger.warn("The updater's reload failed; the application reload follows", error);
  }
  await reload();
};
