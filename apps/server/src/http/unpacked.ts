import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { TRPCError } from '@trpc/server';
import { textOf } from './parseInSteps.ts';

const unpack = promisify(gunzip);

const LEAST_PIECE_BYTES = 256 * 1024;
/** The highest ratio by which gzip compresses. */
const MOST_GROWTH = 1032;

/**
 * The chunk size that holds all of the text, whose length stands in the last bytes of a gzip file: joining many chunks
 * would hold up everybody else.
 */
const pieceFor = (packed: Buffer, maxBytes: number): number => {
  const stated = packed.length < 4 ? 0 : packed.readUInt32LE(packed.length - 4);
  return Math.max(LEAST_PIECE_BYTES, Math.min(stated + 1, maxBytes, packed.length * MOST_GROWTH));
};

/**
 * The request with its text decompressed if it came gzipped. This happens only when the text is read, and by then the
 * caller is known. It stops at `maxBytes`: a small gzip file can contain gigabytes (a zip bomb). `admit` is told the
 * size before the text is read, however it came, and may throw.
 */
export const unpacked = (request: Request, maxBytes: number, admit: (bytes: number) => void): Request => {
  const read = async () => {
    const sent = Buffer.from(await request.arrayBuffer());
    if (request.headers.get('content-encoding') !== 'gzip') return sent;
    const limits = { maxOutputLength: maxBytes, chunkSize: pieceFor(sent, maxBytes) };
    return unpack(sent, limits).catch((cause) => {
      const isTooLarge = (cause as NodeJS.ErrnoException).code === 'ERR_BUFFER_TOO_LARGE';
      throw new TRPCError({ code: isTooLarge ? 'PAYLOAD_TOO_LARGE' : 'BAD_REQUEST', cause });
    });
  };
  const text = async () => {
    const bytes = await read();
    admit(bytes.length);
    return textOf(bytes);
  };
  const { url, method, headers, signal } = request;
  return Object.assign(new Request(url, { method, headers, signal }), { text });
};
