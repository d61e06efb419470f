/*
 * Wires confirmApproval to the owner check on the device, to the step-up prompt and to the
 * session. Both prompts show the same reason, and they go in as functions, so nothing is asked
 * until confirmApproval calls one.
 */
import { useCallback } from 'react';
import { useRequestStepUp } from '../../../components/permissions/stepUp';
import { confirmDeviceOwner } from '../../../device/ownerCheck';
import { assuranceLevelsOf } from '../../../library/session/assuranceLevels';
import { session$ } from '../../../library/session/state';
import { APPROVAL_REASON, confirmApproval } from './approval';

/** Makes sure that the device's owner lets another one in. */
export const useConfirmApproval = () => {
  const requestStepUp = useRequestStepUp();
  // Peeks at the session when called, so the level is current each time without the component
  // rerendering on session changes.
  return useCallback(
    () =>
      confirmApproval({
        hasMfa: assuranceLevelsOf(session$.peek()).nextLevel === 'aal2',
        confirmDeviceOwner: () => confirmDeviceOwner(APPROVAL_REASON),
        requestStepUp: () => requestStepUp({ reason: APPROVAL_REASON }),
      }),
    [requestStepUp],
  );
};
