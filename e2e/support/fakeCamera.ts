import { readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { encode } from 'uqr';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';

const SIDE = 720;

/** A code as the squares that it is made of. */
type Code = { width: number; height: number; isDark: (x: number, y: number) => boolean };

/** A film of one still picture: the code on white, as a camera sees it. */
const makeFilm = ({ width, height, isDark }: Code): Buffer => {
  const scale = Math.floor(SIDE / Math.max(width, height));
  const left = Math.floor((SIDE - width * scale) / 2);
  const top = Math.floor((SIDE - height * scale) / 2);
  const light = Buffer.alloc(SIDE * SIDE, 235);
  for (let y = 0; y < height * scale; y++) {
    for (let x = 0; x < width * scale; x++) {
      if (isDark(Math.floor(x / scale), Math.floor(y / scale))) light[(y + top) * SIDE + x + left] = 16;
    }
  }
  const colour = Buffer.alloc((SIDE * SIDE) / 2, 128);
  return Buffer.concat([Buffer.from(`YUV4MPEG2 W${SIDE} H${SIDE} F10:1 Ip A1:1 C420jpeg\nFRAME\n`), light, colour]);
};

const qrCode = (text: string): Code => {
  const { data, size } = encode(text, { border: 4 });
  return { width: size, height: size, isDark: (x, y) => data[y]?.[x] ?? false };
};

const pdf417Code = async (bytes: Uint8Array): Promise<Code> => {
  const engine = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm');
  prepareZXingModule({ overrides: { wasmBinary: Uint8Array.from(readFileSync(engine)).buffer } });
  const { error, symbol } = await writeBarcode(bytes, { format: 'PDF417' });
  if (!symbol) throw new Error(error);
  const { data, width, height } = symbol;
  return { width, height, isDark: (x, y) => data[y * width + x] === 0 };
};

/** A browser's camera that looks at whatever code is held before it. */
export const makeFakeCamera = (file: string) => {
  const show = (text: string) => writeFileSync(file, makeFilm(qrCode(text)));
  show('nothing yet');
  return {
    show,
    /** Shows the wide code on the back of an identity card. */
    showPdf417: async (bytes: Uint8Array) => writeFileSync(file, makeFilm(await pdf417Code(bytes))),
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${file}`],
  };
};
