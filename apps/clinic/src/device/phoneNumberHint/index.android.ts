import { requestHint } from 'react-native-otp-verify';
import type { AskForPhoneNumber } from './AskForPhoneNumber';

/** The system shows the numbers of the phone's cards. It refuses when it has none and when the person closes it. */
export const askForPhoneNumber: AskForPhoneNumber = async () => {
  try {
    return (await requestHint()) || null;
  } catch {
    return null;
  }
};
