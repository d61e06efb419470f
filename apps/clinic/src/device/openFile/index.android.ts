/*
 * Hands the file to another application through Android's VIEW intent. No tab is open beforehand,
 * so there is nothing to write a status into or to close.
 */
import { File } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';
import type { BeginOpeningFile } from './OpenFile';

export type { BeginOpeningFile, FileOpening } from './OpenFile';

/** The other application may read this one file. */
const FLAG_GRANT_READ_URI_PERMISSION = 1;

export const beginOpeningFile: BeginOpeningFile = () => ({
  showStatus: () => {},
  show: async ({ address, mimeType }) => {
    // Android lets no file URI leave the application, hence the content URI.
    await startActivityAsync('android.intent.action.VIEW', {
      data: new File(address).contentUri,
      flags: FLAG_GRANT_READ_URI_PERMISSION,
      ...(mimeType && { type: mimeType }),
    });
    return 'opened';
  },
  giveUp: () => {},
});
