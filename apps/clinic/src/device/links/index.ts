import { Linking } from 'react-native';
import type { Links } from './Links';

export type { Links };

export const links: Links = {
  initial: () => Linking.getInitialURL(),
  subscribe: (listener) => {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
  open: async (url) => {
    await Linking.openURL(url);
  },
};
