/*
 * Words the usual questions before an action and hands them to `showAlert`, with a cancel button
 * first and the action second. The hooks return functions made once for the module, so they stay
 * the same between renders and don't set off effects that depend on them.
 */
import { showAlert } from '#/device/alert';
import { CANCEL, confirmAsync, QUESTION } from '#/library/confirmAsync';

type Common = { title?: string; message?: string; about?: string };
type ConfirmAction = Common & { actionLabel?: string; onActionPress?: () => void };
type ConfirmDestructiveAction = Common & {
  /** The action archives, cancels or declines something: its button is not solid red. */
  deletesNothing?: boolean;
  /** Needed where the action itself is a cancellation, for which people would take "إلغاء". */
  cancelLabel?: string;
  destructiveActionLabel?: string;
  onDestructiveActionPress?: () => void;
};

/**
 * `||` also replaces empty texts, so a title of `''` becomes `QUESTION`. The cancel button has no
 * callback: a caller isn't told of a refusal.
 */
const confirmAction = ({ title, message, about, actionLabel, onActionPress }: ConfirmAction) =>
  showAlert(
    title || QUESTION,
    message,
    [
      { text: CANCEL, style: 'cancel' },
      { text: actionLabel || 'حذف', style: 'default', onPress: onActionPress },
    ],
    { about },
  );

/**
 * `deletesNothing` changes the style alone. The label is still "حذف" unless
 * `destructiveActionLabel` is given, so pass both for an action such as archiving.
 */
const confirmDestructiveAction = ({
  title,
  message,
  about,
  deletesNothing,
  cancelLabel,
  destructiveActionLabel,
  onDestructiveActionPress,
}: ConfirmDestructiveAction) =>
  showAlert(
    title || QUESTION,
    message,
    [
      { text: cancelLabel || CANCEL, style: 'cancel' },
      {
        text: destructiveActionLabel || 'حذف',
        style: deletesNothing ? 'careful' : 'destructive',
        onPress: onDestructiveActionPress,
      },
    ],
    { about },
  );

export const useAlert = () => showAlert;
export const useConfirmAction = () => confirmAction;
export const useConfirmDestructiveAction = () => confirmDestructiveAction;
export const useConfirmAsync = () => confirmAsync;
