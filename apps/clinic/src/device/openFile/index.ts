import { shareSheet } from '../shareSheet';
import type { BeginOpeningFile } from './OpenFile';

export type { BeginOpeningFile, FileOpening } from './OpenFile';

/** An iPhone lists in its share sheet what can open the file. */
export const beginOpeningFile: BeginOpeningFile = () => ({
  showStatus: () => {},
  show: async (file) => {
    await shareSheet.openFile(file);
    return 'opened';
  },
  giveUp: () => {},
});
