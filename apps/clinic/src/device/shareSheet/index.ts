/*
 * Opens the phone's share sheet, for texts through React Native and for files through
 * expo-sharing.
 */
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { Share } from 'react-native';
import { aboveLayers } from '../systemSheets';
import type { ShareSheet } from './ShareSheet';

export type { SharedFile } from './ShareSheet';

export const shareSheet: ShareSheet = {
  isAvailable: true,
  open: async (message, url) => {
    await aboveLayers(() => Share.share(url ? { message, url } : { message }));
  },
  takesFiles: true,
  openFile: async ({ address, name, mimeType }) => {
    // Asked at each call, since the constants here promise sharing without asking the device.
    if (!(await isAvailableAsync())) throw new Error('sharing is not available on this device');
    // A null type is left out of the options altogether.
    await aboveLayers(() => shareAsync(address, { dialogTitle: name, ...(mimeType && { mimeType }) }));
  },
};
