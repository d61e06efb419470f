import type { ReadCopiedPictures } from './Clipboard';

/** `readCopiedText` rejects where browsers or their users refuse. */
export { getStringAsync as readCopiedText, setStringAsync as copyToClipboard } from 'expo-clipboard';

const read: ReadCopiedPictures = async () => {
  const pictures: File[] = [];
  for (const item of await navigator.clipboard.read()) {
    for (const type of item.types) {
      if (!type.startsWith('image/')) continue;
      const ending = type.slice('image/'.length) || 'png';
      pictures.push(new File([await item.getType(type)], `pasted-${Date.now()}.${ending}`, { type }));
    }
  }
  return pictures;
};

/** Absent in browsers that let no page read pictures. */
export const readCopiedPictures: ReadCopiedPictures | undefined =
  typeof navigator.clipboard?.read === 'function' ? read : undefined;
