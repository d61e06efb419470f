import { File } from 'expo-file-system';
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { launchImageLibraryAsync, UIImagePickerPreferredAssetRepresentationMode } from 'expo-image-picker';
import { pictureTypeOf } from '#/utils/pictureTypeOf';
import { aboveLayers } from '../systemSheets';
import type { CanDrawWhole, EncodePicture, PickSquarePicture, RemovePicture } from './Images';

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

/** The size of a picture stands before its pixels: this much of the file has it. */
const HEAD_BYTES = 256 * 1024;
/** Android ends an application that draws more than 100 MB at once, and each pixel takes four bytes. */
const MOST_PIXELS = 25_000_000;

const countPixels = async (head: Uint8Array): Promise<number> => {
  const view = new DataView(head.buffer, head.byteOffset, head.byteLength);
  const type = pictureTypeOf(head);
  // The reader of Exif data can't measure bitmaps, as older X-ray machines make them, nor most WebP pictures.
  if (type === 'image/bmp') {
    // The height is negative if the upper row comes first.
    return Math.abs(view.getInt32(18, true) * view.getInt32(22, true));
  }
  if (type === 'image/webp') {
    // The first part is called "VP8X" (extended), "VP8L" (without losses) or "VP8 ". Each has its own way to tell.
    const kind = String.fromCharCode(view.getUint8(15));
    if (kind === 'X') return ((view.getUint32(24, true) & 0xffffff) + 1) * ((view.getUint32(27, true) & 0xffffff) + 1);
    const sizes = view.getUint32(21, true);
    if (kind === 'L') return ((sizes & 0x3fff) + 1) * (((sizes >> 14) & 0x3fff) + 1);
    return (view.getUint16(26, true) & 0x3fff) * (view.getUint16(28, true) & 0x3fff);
  }
  const { default: ExifReader } = await import('exifreader');
  const { 'Image Width': width, 'Image Height': height } = ExifReader.load(head.buffer as ArrayBuffer);
  return Number(width?.value) * Number(height?.value);
};

export const canDrawWhole: CanDrawWhole = async (uri) => {
  const file = new File(uri);
  const handle = file.open();
  try {
    const head = handle.readBytes(Math.min(HEAD_BYTES, file.size));
    return (await countPixels(head)) <= MOST_PIXELS;
  } catch {
    // The reader throws for what it doesn't know, whose size nobody can tell.
    return false;
  } finally {
    handle.close();
  }
};
