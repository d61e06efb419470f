import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { createLogger } from '#/library/logging/createLogger';
import { usePlatformStepUp } from '#/screens/superadmin/frame/usePlatformStepUp';

const logger = createLogger('SuperadminUserEdit');

type Options = {
  permission: PlatformPermission;
  /** Says why a second factor is asked for, and what is shown if it isn't given. */
  stepUp?: { reason: string; refusal: string };
  /** Shown if the server gives no reason of its own. */
  failure: string;
  logLine: string;
  /** Turns a refusal into the message that is shown, for procedures that answer with codes. */
  explain?: typeof errorMessage;
  onClose: () => void;
};

/** Saves a change of an account, and closes the layer. After a failure it stays open as it is. */
export const useSaveAccount = ({ permission, stepUp, failure, logLine, explain = errorMessage, onClose }: Options) => {
  const { error, setError, clearError } = useFormError();
  const { guard } = usePlatformStepUp(permission, { reason: stepUp?.reason });
  const save = async (change: () => Promise<unknown>) => {
    clearError();
    try {
      const { ran } = await guard(change);
      if (ran) onClose();
      else setError(stepUp?.refusal ?? failure);
    } catch (refusal) {
      logger.error(logLine, refusal);
      setError(explain(refusal, failure));
    }
  };
  return { error: error ?? undefined, save };
};
