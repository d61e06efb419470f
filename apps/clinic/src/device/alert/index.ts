/*
 * Maps questions to React Native's `Alert`: `about` becomes a paragraph above the message, and
 * `careful`, which the system doesn't know, looks destructive.
 */
import { Alert } from 'react-native';
import { DISMISS_BUTTON, type ShowAlert } from './Alert';

export type { AlertButton, AlertOptions, ShowAlert } from './Alert';

/** Asks with the system's own dialog; returns at once. */
export const showAlert: ShowAlert = (title, message, buttons = [DISMISS_BUTTON], { about, ...options } = {}) =>
  Alert.alert(
    title,
    [about, message].filter(Boolean).join('\n\n'),
    buttons.map(({ onPress, style, text }) => ({
      text,
      style: style === 'careful' ? 'destructive' : style,
      // Called without arguments, so `input` stays undefined here.
      onPress: () => onPress?.(),
    })),
    { cancelable: true, ...options },
  );
