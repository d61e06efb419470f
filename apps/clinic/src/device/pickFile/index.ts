import { getDocumentAsync } from 'expo-document-picker';
import { File } from 'expo-file-system';
import { type PickFile, refuseTooLong } from './PickFile';

export type { PickedFile, PickFile } from './PickFile';

export const pickFile: PickFile = async (accepted) => {
  const { assets } = await getDocumentAsync({ type: accepted.filter((type) => type.includes('/')) });
  const asset = assets?.[0];
  if (!asset) return null;
  const copy = new File(asset.uri);
  try {
    refuseTooLong(asset.size);
    return { name: asset.name, bytes: await copy.bytes() };
  } finally {
    // The picker's copy would stay in the cache with all that it says about people.
    if (copy.exists) copy.delete();
  }
};
