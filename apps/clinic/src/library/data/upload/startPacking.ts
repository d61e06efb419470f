import { joinBytes } from '#/utils/joinBytes';

type Packer = {
  add: (piece: Uint8Array<ArrayBuffer>) => void;
  /** All pieces, gzipped as one. */
  finish: () => Promise<Uint8Array>;
};

/** Compresses with the browser's own code, which doesn't block the screen. */
const packNatively = (): Packer => {
  const { writable, readable } = new CompressionStream('gzip');
  const writer = writable.getWriter();
  const packed = new Response(readable).arrayBuffer();
  return {
    add: (piece) => void writer.write(piece),
    finish: async () => {
      await writer.close();
      return new Uint8Array(await packed);
    },
  };
};

const packByHand = async (): Promise<Packer> => {
  const { Gzip } = await import('fflate');
  const pieces: Uint8Array[] = [];
  const gzip = new Gzip({ level: 1 }, (piece) => pieces.push(piece));
  return {
    add: (piece) => gzip.push(piece),
    finish: async () => {
      gzip.push(new Uint8Array(), true);
      return joinBytes(pieces);
    },
  };
};

/** Begins a gzip file. Phones and old browsers have no `CompressionStream`, and compress with a library. */
export const startPacking = async (): Promise<Packer> =>
  typeof CompressionStream === 'undefined' ? packByHand() : packNatively();
