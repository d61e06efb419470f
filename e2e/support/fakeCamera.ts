import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { encode } from 'uqr';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';

const SIDE = 720;

/** A code as the squares that it is made of, and how much askew it is held. */
type Code = { width: number; height: number; isDark: (x: number, y: number) => boolean; degrees: number };

/** A film of one still picture: the code on white, as a camera sees it. */
const makeFilm = ({ width, height, isDark, degrees }: Code): Buffer => {
  const square = (SIDE * 0.95) / Math.max(width, height);
  const [along, across] = [Math.cos((degrees * Math.PI) / 180) / square, Math.sin((degrees * Math.PI) / 180) / square];
  const light = Buffer.alloc(SIDE * SIDE, 235);
  for (let index = 0; index < light.length; index++) {
    const [x, y] = [(index % SIDE) - SIDE / 2, Math.floor(index / SIDE) - SIDE / 2];
    const [column, row] = [x * along + y * across + width / 2, y * along - x * across + height / 2];
    if (isDark(Math.floor(column), Math.floor(row))) light[index] = 16;
  }
  const colour = Buffer.alloc((SIDE * SIDE) / 2, 128);
  return Buffer.concat([Buffer.from(`YUV4MPEG2 W${SIDE} H${SIDE} F10:1 Ip A1:1 C420jpeg\nFRAME\n`), light, colour]);
};

const qrCode = (text: string): Code => {
  const { data, size } = encode(text, { border: 4 });
  return { width: size, height: size, isDark: (x, y) => data[y]?.[x] ?? false, degrees: 0 };
};

const pdf417Code = async (bytes: Uint8Array): Promise<Code> => {
  const engine = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm');
  prepareZXingModule({ overrides: { wasmBinary: Uint8Array.from(readFileSync(engine)).buffer } });
  const { error, symbol } = await writeBarcode(bytes, { format: 'PDF417' });
  if (!symbol) throw new Error(error);
  const { data, width, height } = symbol;
  const isDark = (x: number, y: number) => x >= 0 && x < width && data[y * width + x] === 0;
  return { width, height, isDark, degrees: 7 };
};

/** A browser's camera that looks at whatever code is held before it. */
export const makeFakeCamera = () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-camera-'));
  const file = join(folder, 'film.y4m');
  writeFileSync(file, makeFilm(qrCode('nothing yet')));
  // The file is overwritten, never emptied: a browser that reads it at that moment would end.
  const hold = (code: Code) => writeFileSync(file, makeFilm(code), { flag: 'r+' });
  return {
    show: (text: string) => hold(qrCode(text)),
    /** Shows the wide code on the back of an identity card. */
    showPdf417: async (bytes: Uint8Array) => hold(await pdf417Code(bytes)),
    remove: () => rmSync(folder, { recursive: true }),
    args: [
      // The camera is allowed, but only once the application has asked for it: `--use-fake-ui…` would skip that.
      '--auto-accept-camera-and-microphone-capture',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${file}`,
    ],
  };
};
