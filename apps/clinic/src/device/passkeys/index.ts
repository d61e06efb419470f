import { create, get, isSupported } from 'react-native-passkeys';

/** The device's own keeper of passkeys. It answers null when the person closes its sheet. */
export const passkeys = { isSupported, get, create };
