import { showAlert } from '../../device/alert';
import { CANCEL, confirmAsync, QUESTION } from '../../library/confirmAsync';

type Common = { title?: string; message?: string };
type ConfirmAction = Common & { actionLabel?: string; onActionPress?: () => void };
type ConfirmDestructiveAction = Common & { destructiveActionLabel?: string; onDestructiveActionPress?: () => void };

const confirmAction = ({ title, message, actionLabel, onActionPress }: ConfirmAction) =>
  showAlert(title || QUESTION, message, [
    { text: CANCEL, style: 'cancel' },
    { text: actionLabel || 'حذف', style: 'default', onPress: onActionPress },
  ]);

const confirmDestructiveAction = ({
  title,
  message,
  destructiveActionLabel,
  onDestructiveActionPress,
}: ConfirmDestructiveAction) =>
  showAlert(title || QUESTION, message, [
    { text: CANCEL, style: 'cancel' },
    { text: destructiveActionLabel || 'حذف', style: 'destructive', onPress: onDestructiveActionPress },
  ]);

export const useAlert = () => showAlert;
export const useConfirmAction = () => confirmAction;
export const useConfirmDestructiveAction = () => confirmDestructiveAction;
export const useConfirmAsync = () => confirmAsync;
