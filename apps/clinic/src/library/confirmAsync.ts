import { showAlert } from '../device/alert';

export const QUESTION = 'هل أنت متأكد؟';
export const CANCEL = 'إلغاء';

type Options = {
  title?: string;
  message?: string;
  /** Names the record in question, where the title doesn't. */
  about?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  isDestructive?: boolean;
  /** With `isDestructive`: something is only ended, lowered or unlinked. */
  deletesNothing?: boolean;
  /** Neither deletes nor completes anything. */
  isPlain?: boolean;
};

/** Resolves to whether the user agreed. A promise keeps its first answer, whatever the dialog reports afterwards. */
export const confirmAsync = ({
  title,
  message,
  about,
  confirmLabel,
  cancelLabel,
  isDestructive = false,
  deletesNothing = false,
  isPlain = false,
}: Options) =>
  new Promise<boolean>((resolve) => {
    const danger = deletesNothing ? 'careful' : 'destructive';
    showAlert(
      title || QUESTION,
      message,
      [
        { text: cancelLabel || CANCEL, style: 'cancel', onPress: () => resolve(false) },
        {
          text: confirmLabel || 'متابعة',
          style: isDestructive ? danger : isPlain ? undefined : 'default',
          onPress: () => resolve(true),
        },
      ],
      { about, onDismiss: () => resolve(false) },
    );
  });
