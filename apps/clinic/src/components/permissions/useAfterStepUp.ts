import type { AbilityReason } from '@quorvelane/domain/permissions';
import { createLogger } from '#/library/logging/createLogger';
import { useProtectedUiCopy } from './protectedUiCopy';
import { useRequestStepUp } from './stepUp';

const logger = createLogger('useAfterStepUp');

/** Returns a function that asks for a second factor, and runs its argument only if that was given. */
export const useAfterStepUp = (reasons: readonly AbilityReason[]) => {
  const copy = useProtectedUiCopy();
  const requestStepUp = useRequestStepUp();
  return async (act: () => void) => {
    const isProven = await requestStepUp({ reason: copy.stepUpReason?.(reasons) }).catch((error: unknown) => {
      logger.warn('The second factor could not be asked for', error);
      return false;
    });
    if (isProven) act();
  };
};
