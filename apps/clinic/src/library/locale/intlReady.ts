import { observable } from '@legendapp/state';
import { polyfillIntl } from '#/device/intl';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('locale');
const RETRY_AFTER_MS = 1_000;

/** Whether the device can write Arabic numbers, dates and lists. Nothing is drawn before. */
export const intlReady$ = observable(false);

/** Called once, at start. */
export const prepareIntl = async () => {
  try {
    await polyfillIntl('ar');
    intlReady$.set(true);
  } catch (error) {
    // For example, a file of the page can't be loaded for a moment.
    logger.warn('The locale services could not be loaded; trying again', error);
    setTimeout(prepareIntl, RETRY_AFTER_MS);
  }
};
