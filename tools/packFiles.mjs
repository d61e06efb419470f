import { readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

/** Pictures and fonts are packed already. The server writes into the start page. */
const PACKS_WELL = /\.(js|mjs|css|json|svg|wasm)$/;
/** What fits into one packet of the network arrives no sooner. */
const SMALLEST_BYTES = 1400;
const { BROTLI_PARAM_QUALITY, BROTLI_PARAM_SIZE_HINT } = constants;

const packings = {
  // The next better quality takes twice as long, and saves a hundredth.
  br: (bytes) =>
    promisify(brotliCompress)(bytes, {
      params: { [BROTLI_PARAM_QUALITY]: 10, [BROTLI_PARAM_SIZE_HINT]: bytes.length },
    }),
  // For browsers on an address without HTTPS: they don't ask for the other.
  gz: promisify(gzip),
};

/** Puts packed copies beside the files that get smaller: not every proxy packs them, and none as well. */
export const packFiles = async (files) => {
  const pack = async (file) => {
    const bytes = readFileSync(file);
    if (bytes.length <= SMALLEST_BYTES) return;
    const { atime, mtime } = statSync(file);
    for (const [ending, packed] of Object.entries(packings)) {
      const copy = await packed(bytes);
      if (copy.length > bytes.length * 0.9) return;
      writeFileSync(`${file}.${ending}`, copy);
      // Browsers ask whether a file has changed since that date, whichever copy they have.
      utimesSync(`${file}.${ending}`, atime, mtime);
    }
  };
  await Promise.all(files.filter((file) => PACKS_WELL.test(file)).map(pack));
};
