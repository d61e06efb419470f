import { getDocumentAsync } from 'expo-document-picker';
import { File } from 'expo-file-system';
import { type PickAddress, type PickFile, refuseTooLong } from './PickFile';

export type { PickAddress, PickedAddress, PickedFile, PickFile } from './PickFile';

const choose = async (accepted: readonly string[]) => {
  const { assets } = await getDocumentAsync({ type: accepted.filter((type) => type.includes('/')) });
  return assets?.[0];
};

/** The picker's copy would stay in the cache with all that it says about people. */
const removeCopy = (copy: File) => {
  if (copy.exists) copy.delete();
};

export const pickFile: PickFile = async (accepted) => {
  const asset = await choose(accepted);
  if (!asset) return null;
  const copy = new File(asset.uri);
  try {
    refuseTooLong(asset.size);
    return { name: asset.name, bytes: await copy.bytes() };
  } finally {
    removeCopy(copy);
  }
};

export const pickAddress: PickAddress = async (accepted) => {
  const asset = await choose(accepted);
  return (
    (asset && {
      name: asset.name,
      address: asset.uri,
      mimeType: asset.mimeType ?? null,
      letGo: () => removeCopy(new File(asset.uri)),
    }) ??
    null
  );
};
