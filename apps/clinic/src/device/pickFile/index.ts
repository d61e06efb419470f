import { getDocumentAsync } from 'expo-document-picker';
import { File } from 'expo-file-system';
import { launchImageLibraryAsync, UIImagePickerPreferredAssetRepresentationMode } from 'expo-image-picker';
import { Platform } from 'react-native';
import { showAlert } from '../alert';
import { describePhoto } from '../camera/describePhoto';
import { aboveLayers } from '../systemSheets';
import { describeCopy } from './describeCopy';
import { type PickAddresses, type PickFile, refuseTooLong } from './PickFile';

export { describeFile } from './describeFile';
export type { PickAddresses, PickedAddress, PickedFile, PickFile } from './PickFile';

/** What Android says of all files that it doesn't know, as of 3D models. */
const UNKNOWN_TYPE = 'application/octet-stream';

let isPicking = false;

/** The system refuses a second press, before its picker has appeared, as if the files could not be read. */
const pickOnce = async <T>(pick: () => Promise<T>, nothing: T): Promise<T> => {
  if (isPicking) return nothing;
  isPicking = true;
  try {
    return await pick();
  } finally {
    isPicking = false;
  }
};

const choose = async (accepted: readonly string[], allowsSeveral = false) => {
  const type = accepted.filter((item) => item.includes('/'));
  const { assets } = await aboveLayers(() => getDocumentAsync({ type, multiple: allowsSeveral }));
  return assets ?? [];
};

export const pickFile: PickFile = async (accepted) => {
  const [asset] = await pickOnce(() => choose(accepted), []);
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

/** An iPhone keeps photos in a library of their own, which its file picker doesn't show. */
const askForPlace = () =>
  new Promise<'photos' | 'files' | null>((resolve) =>
    showAlert('اختيار ملفات', undefined, [
      { text: 'من مكتبة الصور', onPress: () => resolve('photos') },
      { text: 'من تطبيق الملفات', onPress: () => resolve('files') },
      { text: 'إلغاء', style: 'cancel', onPress: () => resolve(null) },
    ]),
  );

const pickPhotos = async (allowsSeveral: boolean) => {
  const { assets } = await aboveLayers(() =>
    launchImageLibraryAsync({
      mediaTypes: 'images',
      allowsMultipleSelection: allowsSeveral,
      quality: 1,
      preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
    }),
  );
  return (assets ?? []).map(describePhoto);
};

export const pickAddresses: PickAddresses = (accepted, { allowsSeveral = false } = {}) =>
  pickOnce(async () => {
    const place = Platform.OS === 'ios' ? await askForPlace() : 'files';
    if (!place) return [];
    if (place === 'photos') return pickPhotos(allowsSeveral);
    const assets = await choose([...accepted, UNKNOWN_TYPE], allowsSeveral);
    return assets.map(({ uri, name, mimeType }) => describeCopy(uri, name, mimeType ?? null));
  }, []);
