import { pickAddresses } from '../pickFile';
import { readAddress } from '../pickFile/describeFile';
import type {
  CanDrawWhole,
  EncodedPicture,
  EncodePicture,
  PickSquarePicture,
  Picture,
  RemovePicture,
  Square,
} from './Images';

export type { ChooseSquare, EncodedPicture, EncodePicture, PickSquarePicture, Picture, Square, Uncut } from './Images';

/** Enough for every size in which a cut picture is shown or sent. */
const MAX_CUT_SIDE = 1024;
const CUT_QUALITY = 0.95;

/** An element shows all kinds of pictures that the browser knows, and each the right way up. */
const load = async (uri: string): Promise<HTMLImageElement> => {
  const picture = new Image();
  picture.src = uri;
  await picture.decode();
  return picture;
};

/**
 * Decodes and resizes outside of the page's thread, so that the page stays smooth while somebody adds thirty photos:
 * drawing an element that holds a large one blocks it for half a second.
 */
const loadSmall = async (uri: string, resizeWidth: number): Promise<ImageBitmap> =>
  createImageBitmap(await readAddress(uri), { resizeWidth, resizeQuality: 'high' });

type Part = { left: number; top: number; width: number; height: number };
const wholeOf = (picture: HTMLImageElement | ImageBitmap): Part => {
  const isElement = picture instanceof HTMLImageElement;
  const width = isElement ? picture.naturalWidth : picture.width;
  return { left: 0, top: 0, width, height: isElement ? picture.naturalHeight : picture.height };
};

const write = (canvas: HTMLCanvasElement, type: EncodedPicture['mimeType'], quality: number) =>
  new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));

const draw = async (picture: HTMLImageElement | ImageBitmap, part: Part, width: number, quality: number) => {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = Math.max(1, Math.round((width * part.height) / part.width));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser draws no pictures');
  context.imageSmoothingQuality = 'high';
  // What is transparent would show what lies beneath, as the letter behind a face, and be black in a JPEG.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, part.left, part.top, part.width, part.height, 0, 0, canvas.width, canvas.height);
  let file = await write(canvas, 'image/webp', quality);
  // Safari writes a PNG instead, many times as large.
  if (file?.type !== 'image/webp') file = await write(canvas, 'image/jpeg', quality);
  if (!file) throw new Error('This browser writes no pictures');
  const mimeType = file.type as EncodedPicture['mimeType'];
  return { file, uri: URL.createObjectURL(file), width: canvas.width, height: canvas.height, mimeType };
};

const toBase64 = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

export const encodePicture: EncodePicture = async (uri, width, quality) => {
  const picture = await loadSmall(uri, width).catch(() => load(uri));
  const { file, ...encoded } = await draw(picture, wholeOf(picture), width, quality);
  if (picture instanceof ImageBitmap) picture.close();
  return { ...encoded, base64: await toBase64(file) };
};

export const pickSquarePicture: PickSquarePicture = async (chooseSquare) => {
  const [picked] = await pickAddresses(['image/*']);
  if (!picked) return null;
  const { address: uri, mimeType, letGo } = picked;
  let isKept = false;
  try {
    const picture = await load(uri);
    const cut = async ({ left, top, side }: Square): Promise<Picture> => {
      const part = { left, top, width: side, height: side };
      const drawn = await draw(picture, part, Math.min(Math.round(side), MAX_CUT_SIDE), CUT_QUALITY).catch(() => null);
      if (drawn) return { uri: drawn.uri, mimeType: drawn.mimeType };
      // Some browsers show pictures, but let no page read what it draws.
      isKept = true;
      return { uri, mimeType: mimeType ?? undefined };
    };
    return await chooseSquare({ uri, width: picture.naturalWidth, height: picture.naturalHeight, cut });
  } finally {
    if (!isKept) letGo();
  }
};

export const removePicture: RemovePicture = (uri) => URL.revokeObjectURL(uri);

/** Browsers see to it by themselves. */
export const canDrawWhole: CanDrawWhole = async () => true;
