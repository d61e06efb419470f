/*
 * Passes addresses between the application and the system. A phone has no page to replace, so
 * `openHere` is simply `open`.
 */
import { Linking } from 'react-native';
import type { Links } from './Links';

export type { Links };

const open = async (url: string) => {
  await Linking.openURL(url);
};

export const links: Links = {
  initial: () => Linking.getInitialURL(),
  subscribe: (listener) => {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
  open,
  openHere: open,
};
