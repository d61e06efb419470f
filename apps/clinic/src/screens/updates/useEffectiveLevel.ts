import { useValue } from '@legendapp/state/react';
import type { UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import { isOtaBundleReady, requiredUpdateRechecks } from '#/library/installOrUpdate/checkForUpdates';
import type { UpdateResult } from '#/library/installOrUpdate/updateState';
import { isTrulyOffline$ } from '#/library/session/offline';

/** Nobody is locked out of the clinic for want of a network: what would have to be downloaded first can wait. */
export const useCannotApplyRequired = (): boolean => {
  const isOffline = useValue(isTrulyOffline$);
  return requiredUpdateRechecks && isOffline && !isOtaBundleReady();
};

export const useEffectiveLevel = (result: UpdateResult | null): UpdateLevel | undefined => {
  const cannotApply = useCannotApplyRequired();
  return result?.level === 'required' && cannotApply ? 'recommended' : result?.level;
};
