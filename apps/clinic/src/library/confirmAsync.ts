import { showAlert } from '../device/alert';

export const QUESTION = 'هل أنت متأكد؟';
export const CANCEL = 'إلغاء';

type Options = {
  title?: string;
  message?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  isDestructive?: boolean;
  /** Neither deletes nor completes anything. */
  isPlain?: boolean;
};

/** True when the person agreed. A promise keeps its first answer, whatever the dialog reports afterwards. */
export const confirmAsync = ({
  title,
  message,
  confirmLabel,
  cancelLabel,
  isDestructive = false,
  isPlain = false,
}: Options) =>
  new Promise<boolean>((resolve) => {
    showAlert(
      title || QUESTION,
      message,
      [
        { text: cancelLabel || CANCEL, style: 'cancel', onPress: () => resolve(false) },
        {
          text: confirmLabel || 'متابعة',
          style: isDestructive ? 'destructive' : isPlain ? undefined : 'default',
          onPress: () => resolve(true),
        },
      ],
      { onDismiss: () => resolve(false) },
    );
  });
