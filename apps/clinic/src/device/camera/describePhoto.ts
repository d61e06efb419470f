import type { ImagePickerAsset } from 'expo-image-picker';
import { describeCopy } from '../pickFile/describeCopy';
import { photoName } from './photoName';

/** The copy that the system's camera or its photo library has handed over. */
export const describePhoto = ({ uri, fileName, mimeType }: ImagePickerAsset) =>
  describeCopy(uri, fileName ?? photoName(), mimeType ?? 'image/jpeg');
