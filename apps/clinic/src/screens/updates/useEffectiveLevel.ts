import { useValue } from '@legendapp/state/react';
import type { UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import { isOtaBundleReady, requiredUpdateRechecks } from '#/library/installOrUpdate/checkForUpdates';
import type { UpdateResult } from '#/library/installOrUpdate/updateState';
import { isTrulyOffline$ } from '#/library/session/offline';

/**
 * Whether a required update would first have to be downloaded, while there is no network. It must not lock the user out
 * of the clinic then.
 */
export const useCannotApplyRequired = (): boolean => {
  const isOffline = useValue(isTrulyOffline$);
  return requiredUpdateRechecks && isOffline && !isOtaBundleReady();
};

export const useEffectiveLevel = (result: UpdateResult | null): UpdateLevel | undefined => {
  const cannotApply = useCannotApplyRequired();
  return result?.level === 'required' && cannotApply ? 'recommended' : result?.level;
};
