import { showAlert } from '../device/alert';

export const QUESTION = 'هل أنت متأكد؟';
export const CANCEL = 'إلغاء';

type Options = {
  title?: string;
  message?: string;
  /** Whose or what it is, where the title doesn't say so. */
  about?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  isDestructive?: boolean;
  /** As where something is ended, lowered or unlinked: with `isDestructive`. */
  deletesNothing?: boolean;
  /** Neither deletes nor completes anything. */
  isPlain?: boolean;
};

/** True when the person agreed. A promise keeps its first answer, whatever the dialog reports afterwards. */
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
