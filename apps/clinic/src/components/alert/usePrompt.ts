/*
 * Turns a title, a message and either a callback or ready buttons into one question. The hook
 * returns the same function on each render, so effects may depend on it.
 */
import type { AlertButton, AlertOptions } from '#/device/alert';
import { askQuestion } from '#/device/alert/questions';

type PromptOptions = AlertOptions & { initial?: string; placeholder?: string };
type Prompt = (
  title: string,
  message?: string,
  callbackOrButtons?: ((text: string) => void) | AlertButton[],
  options?: PromptOptions,
) => void;

const prompt: Prompt = (title, message, callbackOrButtons = [], { onDismiss, ...input } = {}) => {
  // A bare callback runs only from the confirming button, with '' if no text arrives; cancelling
  // never calls it.
  const buttons: AlertButton[] = Array.isArray(callbackOrButtons)
    ? callbackOrButtons
    : [
        { text: 'إلغاء', style: 'cancel' },
        { text: 'موافق', style: 'default', onPress: (text = '') => callbackOrButtons(text) },
      ];
  askQuestion({ title, message, buttons, onDismiss, input });
};

/** Asks for a text; the pressed button's handler receives it. */
export const usePrompt = () => prompt;
