import { DISMISS_BUTTON, type ShowAlert } from './Alert';
import { askQuestion } from './questions';

export type { AlertButton, AlertOptions, ShowAlert } from './Alert';

/** A browser has no dialog of its own with buttons to choose from: ours asks. */
export const showAlert: ShowAlert = (title, message, buttons = [DISMISS_BUTTON], options) =>
  askQuestion({ title, message, buttons, ...options });
