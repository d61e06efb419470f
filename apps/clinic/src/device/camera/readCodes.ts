import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import engine from 'zxing-wasm/reader/zxing_reader.wasm';

prepareZXingModule({ overrides: { locateFile: () => engine } });

const canvas = document.createElement('canvas');
const context = canvas.getContext('2d', { willReadFrequently: true });

/** The QR codes in what a camera shows now. */
export const readCodes = async (view: HTMLVideoElement) => {
  const { videoWidth, videoHeight } = view;
  if (!videoWidth || !context) return [];
  Object.assign(canvas, { width: videoWidth, height: videoHeight });
  context.drawImage(view, 0, 0);
  const found = await readBarcodes(context.getImageData(0, 0, videoWidth, videoHeight), { formats: ['QRCode'] });
  return found.map(({ text }) => text);
};
