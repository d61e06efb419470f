import { explainFailure } from '../library/explainFailure';
import { createLogger } from '../library/logging/createLogger';
import { showToast } from './toast';

/** Awaits a write that no form makes, and shows a toast with the reason if it fails. */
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
