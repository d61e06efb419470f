import { requestHint } from 'react-native-otp-verify';
import { appState } from '../appState';
import type { AskForPhoneNumber } from './AskForPhoneNumber';

/** The system's sheet lies over the application until the person is done with it. */
const untilBack = () =>
  new Promise<null>((resolve) => {
    const remove = appState.subscribe((state) => {
      if (state !== 'active') return;
      remove();
      resolve(null);
    });
  });

/**
 * The system lists the numbers of the phone's SIM cards. It rejects when there are none, and never answers when closed.
 */
export const askForPhoneNumber: AskForPhoneNumber = async () => {
  try {
    return (await Promise.race([requestHint(), untilBack()])) || null;
  } catch {
    return null;
  }
};
