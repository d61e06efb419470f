export type AlertButton = {
  text: string;
  /** `destructive` deletes something; `careful` deletes nothing, but is not to be pressed by mistake. */
  style?: 'cancel' | 'default' | 'careful' | 'destructive';
  onPress?: (input?: string) => void;
};
/** `onDismiss`: the dialog was closed without an answer. */
export type AlertOptions = { onDismiss?: () => void };
export type ShowAlert = (title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions) => void;

export const DISMISS_BUTTON: AlertButton = { text: 'حسنًا' };
