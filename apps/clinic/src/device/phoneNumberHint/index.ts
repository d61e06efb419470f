import type { AskForPhoneNumber } from './AskForPhoneNumber';

/** Only Android tells a phone's own number. */
export const askForPhoneNumber: AskForPhoneNumber = async () => null;
