/*
 * Opens the provider's page in an authentication session that ends at `RETURN_ADDRESS`; every
 * result but a success becomes null.
 */
import { openAuthSessionAsync } from 'expo-web-browser';
import { aboveLayers } from '../systemSheets';
import type { AuthBrowser } from './AuthBrowser';

const RETURN_ADDRESS = 'quorvelane://auth/callback';

export const authBrowser: AuthBrowser = {
  returnAddress: () => RETURN_ADDRESS,
  open: async (url) => {
    const result = await aboveLayers(() => openAuthSessionAsync(url, RETURN_ADDRESS));
    return result.type === 'success' ? result.url : null;
  },
};
