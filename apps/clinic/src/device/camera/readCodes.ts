import { readBarcodes } from 'zxing-wasm/reader';
import type { CodeKind } from './Camera';

const FORMATS = { qr: 'QRCode', pdf417: 'PDF417' } as const;
/** Enough for a wide code that fills a quarter of a photo, and searched quickly. */
const MAX_PIXELS = 4_000_000;

const canvas = document.createElement('canvas');
const context = canvas.getContext('2d', { willReadFrequently: true });

/**
 * The engine finds wide codes only if they are within two degrees of horizontal, so the picture is also searched at
 * these angles.
 */
const TILTS = { qr: [0], pdf417: [0, 4, -4, 8, -8, 12, -12] };

const readTilted = async (picture: CanvasImageSource, width: number, height: number, kind: CodeKind, tilt: number) => {
  if (!width || !height || !context) return [];
  const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (width * height)));
  Object.assign(canvas, { width: Math.round(width * scale), height: Math.round(height * scale) });
  context.translate(canvas.width / 2, canvas.height / 2);
  context.rotate((tilt * Math.PI) / 180);
  context.drawImage(picture, -canvas.width / 2, -canvas.height / 2, canvas.width, canvas.height);
  const pixels = context.getImageData(0, 0, canvas.width, canvas.height);
  const found = await readBarcodes(pixels, { formats: [FORMATS[kind]] });
  return found.map(({ text, bytes }) => (kind === 'pdf417' ? String.fromCharCode(...bytes) : text));
};

/** The codes in what a camera shows now. Each look is at another angle, so that none takes long. */
export const readCodes = (view: HTMLVideoElement, kind: CodeKind, look: number) => {
  const tilts = TILTS[kind];
  return readTilted(view, view.videoWidth, view.videoHeight, kind, tilts[look % tilts.length] ?? 0);
};

/** The codes in the file of a picture. `prepareZXingModule` must have been called. */
export const readCodesOfFile = async (file: Blob, kind: CodeKind) => {
  const picture = await createImageBitmap(file);
  try {
    for (const tilt of TILTS[kind]) {
      const codes = await readTilted(picture, picture.width, picture.height, kind, tilt);
      if (codes.length > 0) return codes;
    }
    return [];
  } finally {
    picture.close();
  }
};
