/*
 * Turns the native alert into a promise: true for the accepting button, false for the refusing one
 * or when the alert is dismissed.
 */
import { Alert } from 'react-native';
import type { Confirm, Question } from './Confirm';

export type { Confirm, Question };

export const confirm: Confirm = ({ title, message, accept, refuse }) =>
  new Promise((resolve) => {
    Alert.alert(
      title,
      message,
      [
        { text: accept, onPress: () => resolve(true) },
        { text: refuse, style: 'cancel', onPress: () => resolve(false) },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    );
  });
