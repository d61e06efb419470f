import type { ReadCopiedPictures } from './Clipboard';

export { getStringAsync as readCopiedText, setStringAsync as copyToClipboard } from 'expo-clipboard';

/** Absent where pictures can't be read. */
export const readCopiedPictures: ReadCopiedPictures | undefined = undefined;
