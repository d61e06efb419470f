/*
 * Decodes a QR code from a screenshot of its element, with a WebAssembly engine that is read from
 * the installed package when the module loads.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Locator } from 'playwright-core';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

const engine = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm');
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(engine)).buffer } });

/** Reads the text of a QR code on the screen. */
export const readQrCode = async (code: Locator): Promise<string> => {
  await code.waitFor();
  const [found] = await readBarcodes(await code.screenshot(), { formats: ['QRCode'] });
  // An image without a readable code gives an empty list.
  if (!found) throw new Error('No code can be read there');
  return found.text;
};
