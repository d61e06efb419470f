import { create, get, isSupported } from 'react-native-passkeys';
import { aboveLayers } from '../systemSheets';

/** The device's own passkey manager. It answers null when the person closes its sheet. */
export const passkeys = {
  isSupported,
  get: (...request: Parameters<typeof get>) => aboveLayers(() => get(...request)),
  create: (...request: Parameters<typeof create>) => aboveLayers(() => create(...request)),
};
