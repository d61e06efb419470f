export type AlertButton = {
  text: string;
  /** `destructive` deletes something; `careful` deletes nothing, but is not to be pressed by mistake. */
  style?: 'cancel' | 'default' | 'careful' | 'destructive';
  onPress?: (input?: string) => void;
};
export type AlertOptions = {
  /** Called when the dialog is closed without an answer. */
  onDismiss?: () => void;
  /** Whom or what the question is about, where the title doesn't say so. */
  about?: string;
};
export type ShowAlert = (title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions) => void;

export const DISMISS_BUTTON: AlertButton = { text: 'حسنًا' };
