import { explainFailure } from '../library/explainFailure';
import { createLogger } from '../library/logging/createLogger';
import { showToast } from './toast';

/** Waits for a change that no form makes; who asked for it reads why it failed. */
export const tellFailure = async (scope: string, write: Promise<unknown>, failure: string): Promise<boolean> => {
  try {
    await write;
    return true;
  } catch (error) {
    createLogger(scope).error(failure, error);
    showToast({ id: 'not-changed', text: explainFailure(error, failure), tone: 'error' });
    return false;
  }
};
