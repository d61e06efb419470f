import { useCallback, useRef } from 'react';
import { confirmDeviceOwner } from '#/device/ownerCheck';
import { assuranceLevelsOf } from '#/library/session/assuranceLevels';
import { session$ } from '#/library/session/state';
import { useRequestStepUp } from '../permissions/stepUp';
import { APPROVAL_REASON, confirmApproval } from './approval';

/** Makes sure that the device's owner lets another one in. Answers false while it asks already. */
export const useConfirmApproval = () => {
  const requestStepUp = useRequestStepUp();
  // The answer to a second press would say that the code was used already.
  const isConfirming = useRef(false);
  return useCallback(async () => {
    if (isConfirming.current) return false;
    isConfirming.current = true;
    try {
      return await confirmApproval({
        hasMfa: assuranceLevelsOf(session$.peek()).nextLevel === 'aal2',
        confirmDeviceOwner: () => confirmDeviceOwner(APPROVAL_REASON),
        requestStepUp: () => requestStepUp({ reason: APPROVAL_REASON }),
      });
    } finally {
      isConfirming.current = false;
    }
  }, [requestStepUp]);
};
