import { Share } from 'react-native';
import type { ShareSheet } from './ShareSheet';

export const shareSheet: ShareSheet = {
  isAvailable: true,
  open: async (message, url) => {
    await Share.share(url ? { message, url } : { message });
  },
};
