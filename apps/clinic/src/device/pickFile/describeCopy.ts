import { File } from 'expo-file-system';
import type { PickedAddress } from './PickFile';

/** The copy that a picker or a camera has made in the phone's cache, where it would stay for ever. */
export const describeCopy = (uri: string, name: string, mimeType: string | null): PickedAddress => {
  const copy = new File(uri);
  return {
    name,
    address: uri,
    mimeType,
    size: copy.size,
    readStart: async (length) => {
      const handle = copy.open();
      try {
        return handle.readBytes(Math.min(length, copy.size));
      } finally {
        handle.close();
      }
    },
    letGo: () => {
      if (copy.exists) copy.delete();
    },
  };
};
