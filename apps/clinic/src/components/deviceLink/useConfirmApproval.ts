import { useCallback, useRef } from 'react';
import { confirmDeviceOwner } from '#/device/ownerCheck';
import { assuranceLevelsOf } from '#/library/session/assuranceLevels';
import { session$ } from '#/library/session/state';
import { useRequestStepUp } from '../permissions/stepUp';
import { APPROVAL_REASON, confirmApproval } from './approval';

/** Has the device's owner confirm that another device may be signed in. Resolves to false while that is being asked. */
export const useConfirmApproval = () => {
  const requestStepUp = useRequestStepUp();
  // A second press would approve again, and fail since the code is used up.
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
