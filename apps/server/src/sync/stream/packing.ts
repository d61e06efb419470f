import { promisify } from 'node:util';
import { constants, crc32, deflateRaw, inflateRaw, type ZlibOptions } from 'node:zlib';
import type { WebSocket } from 'ws';
import { makeTurns } from '../../limits/makeTurns.ts';

const finishFlush = constants.Z_SYNC_FLUSH;
/** With this ends what was packed so that more can follow. WebSockets leave it out. */
const FLUSHED = Buffer.from([0, 0, 0xff, 0xff]);

/** Each piece alone: the memory from which the next one could be packed better is a quarter of a megabyte a connection. */
const pack = (piece: Uint8Array, windowBits?: number): Promise<Buffer> =>
  promisify<Uint8Array, ZlibOptions, Buffer>(deflateRaw)(piece, {
    level: constants.Z_BEST_SPEED,
    finishFlush,
    windowBits,
    // In one go: the event loop would else be asked for each further 16 kB.
    chunkSize: piece.length + 64,
  });

/** One after the other, since a few bytes may hold megabytes. */
const unpackInTurn = makeTurns('packed messages to the sync stream', 1, Number.POSITIVE_INFINITY);

type Done = (error: Error | null, data?: Buffer) => void;
/** The part of `ws` that packs and unpacks, once both sides have agreed on it. */
type Extension = Record<'compress' | 'decompress', (data: Buffer, isLast: boolean, done: Done) => void> & {
  params: { server_max_window_bits?: number };
};

/**
 * Packs and unpacks the messages of a WebSocket in place of `ws`. That would keep memory for each connection, and also
 * unpack the beginning of messages that never end.
 */
export const packMessages = (client: WebSocket, sender: string, maxOutputLength: number): void => {
  const { _extensions: extensions } = client as unknown as { _extensions: Record<string, Extension | undefined> };
  const extension = extensions['permessage-deflate'];
  if (!extension) return;
  const arrived: Buffer[] = [];
  extension.compress = (data, _, done) => {
    pack(data, extension.params.server_max_window_bits).then(
      (packed) => done(null, packed.subarray(0, -FLUSHED.length)),
      (error) => {
        // Of a connection that is still open, `ws` expects that this can't fail.
        client.terminate();
        done(error);
      },
    );
  };
  extension.decompress = (data, isLast, done) => {
    arrived.push(data);
    if (!isLast) return setImmediate(done, null, Buffer.alloc(0));
    const packed = Buffer.concat([...arrived.splice(0), FLUSHED]);
    unpackInTurn(
      () => promisify<Uint8Array, ZlibOptions, Buffer>(inflateRaw)(packed, { finishFlush, maxOutputLength }),
      { key: sender },
    ).then((whole) => done(null, whole), done);
  };
};

/** A gzip file that grows: each piece can be read as soon as it has come. */
export async function* gzipped(pieces: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
  yield Buffer.from([0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 0xff]);
  let [checksum, length] = [0, 0];
  for await (const piece of pieces) {
    checksum = crc32(piece, checksum);
    length = (length + piece.length) % 2 ** 32;
    yield await pack(piece);
  }
  const end = Buffer.from([3, 0, 0, 0, 0, 0, 0, 0, 0, 0]);
  end.writeUInt32LE(checksum, 2);
  end.writeUInt32LE(length, 6);
  yield end;
}
