/*
 * Draws the button that gives one slot a new password. A press asks for confirmation first, then
 * the mutation runs behind the step-up guard. The result goes to the parent through onOutcome, as
 * the button itself shows nothing but a toast on success. The new password isn't handed to the
 * parent, because the mutation hook already reveals it.
 */
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { errorMessage } from '#/components/forms/errorMessage';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { showToast } from '#/components/toast';
import { createLogger } from '#/library/logging/createLogger';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { useRotateAppReviewPassword } from './appReviewData';
import { APP_REVIEW_COPY, joinNames } from './appReviewTexts';

const logger = createLogger('SuperadminAppReviewSet');
const MANAGE = { on: 'demo_accounts', action: 'create' } as const;
const copy = APP_REVIEW_COPY.set;

/**
 * Either error is set and warnings is empty, or error is null and warnings may name accounts that
 * the change missed. SlotSection picks one tone for all messages, so it relies on this.
 */
export type RotationOutcome = { error: string | null; warnings: string[] };

type Props = { setId: string; slot: number; onOutcome: (outcome: RotationOutcome) => void };

/** Changes the password of all accounts of a slot, which ends their sessions. */
export function RotatePasswordButton({ setId, slot, onOutcome }: Props) {
  const confirmDestructiveAction = useConfirmDestructiveAction();
  const { guard } = usePlatformStepUp(MANAGE, { reason: copy.rotateReason });
  const { mutateAsync: rotate, isPending } = useRotateAppReviewPassword();

  // Failures are caught, logged and reported as an outcome, which is why the press handler can
  // drop the promise.
  const change = async () => {
    // Clears the messages of the previous attempt, which would otherwise stay on the screen while
    // this one runs.
    onOutcome({ error: null, warnings: [] });
    try {
      const rotation = await guard(() => rotate({ setId, slot }));
      // Without a completed step-up the mutation is not called, so the current password keeps
      // working.
      if (!rotation.ran) return onOutcome({ error: copy.rotateStepUpFailed, warnings: [] });
      showToast({ id: 'review-password-rotated', text: copy.rotated, tone: 'success' });
      // A change can succeed in part. With two emails in failed and none in missing, one warning
      // goes out that names both.
      const { failed, missing } = rotation.result;
      onOutcome({
        error: null,
        warnings: [
          ...(failed.length > 0 ? [copy.rotatePartial(joinNames(failed))] : []),
          ...(missing.length > 0 ? [copy.rotateMissing(joinNames(missing))] : []),
        ],
      });
    } catch (error) {
      logger.error('Failed to rotate an app review password', error);
      onOutcome({ error: errorMessage(error, copy.rotateFailed), warnings: [] });
    }
  };

  return (
    <Button
      variant="outline"
      size="xs"
      isDisabled={isPending}
      testID={`app-review-rotate-${slot}`}
      onPress={() =>
        confirmDestructiveAction({
          title: copy.rotateConfirmTitle,
          message: copy.rotateConfirmMessage,
          destructiveActionLabel: copy.rotateConfirmAction,
          deletesNothing: true,
          onDestructiveActionPress: () => void change(),
        })
      }
    >
      <ButtonIcon as={RefreshCw} />
      <ButtonText>{copy.rotate}</ButtonText>
      <StepUpButtonIcon permission={MANAGE} iconComponent={ButtonIcon} />
    </Button>
  );
}
