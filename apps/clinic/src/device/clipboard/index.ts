import type { ReadCopiedPictures } from './Clipboard';

export { setStringAsync as copyToClipboard } from 'expo-clipboard';

/** Absent where pictures can't be read. */
export const readCopiedPictures: ReadCopiedPictures | undefined = undefined;
