import { readBarcodes } from 'zxing-wasm/reader';
import type { CodeKind } from './Camera';

const FORMATS = { qr: 'QRCode', pdf417: 'PDF417' } as const;
/** More than the best cameras of phones give, and as much as every browser can draw. */
const MAX_PIXELS = 16_000_000;

const canvas = document.createElement('canvas');
const context = canvas.getContext('2d', { willReadFrequently: true });

/** The codes in a picture of the given size. The engine must have been made ready. */
export const readCodes = async (picture: CanvasImageSource, width: number, height: number, kind: CodeKind) => {
  if (!width || !height || !context) return [];
  const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (width * height)));
  Object.assign(canvas, { width: Math.round(width * scale), height: Math.round(height * scale) });
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  const pixels = context.getImageData(0, 0, canvas.width, canvas.height);
  const found = await readBarcodes(pixels, { formats: [FORMATS[kind]] });
  return found.map(({ text, bytes }) => (kind === 'pdf417' ? String.fromCharCode(...bytes) : text));
};

/** The codes in the file of a picture. */
export const readCodesOfFile = async (file: Blob, kind: CodeKind) => {
  const picture = await createImageBitmap(file);
  try {
    return await readCodes(picture, picture.width, picture.height, kind);
  } finally {
    picture.close();
  }
};
