import { File } from 'expo-file-system';
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { launchImageLibraryAsync, UIImagePickerPreferredAssetRepresentationMode } from 'expo-image-picker';
import { aboveLayers } from '../systemSheets';
import type { EncodePicture, PickSquarePicture, RemovePicture } from './Images';

export type { ChooseSquare, EncodedPicture, EncodePicture, PickSquarePicture, Picture, Square, Uncut } from './Images';

export const encodePicture: EncodePicture = async (uri, width, quality) => {
  const picture = await ImageManipulator.manipulate(uri).resize({ width }).renderAsync();
  const saved = await picture.saveAsync({ format: SaveFormat.WEBP, compress: quality, base64: true });
  return { ...saved, base64: saved.base64 ?? '', mimeType: 'image/webp' };
};

export const pickSquarePicture: PickSquarePicture = async () => {
  const { assets } = await aboveLayers(() =>
    launchImageLibraryAsync({
      mediaTypes: 'images',
      selectionLimit: 1,
      allowsEditing: true,
      aspect: [1, 1],
      preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
    }),
  );
  const picked = assets?.[0];
  return picked ? { uri: picked.uri, mimeType: picked.mimeType } : null;
};

export const removePicture: RemovePicture = (uri) => {
  const copy = new File(uri);
  if (copy.exists) copy.delete();
};
