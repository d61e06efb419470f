import { StringDecoder } from 'node:string_decoder';
import { setImmediate } from 'node:timers/promises';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { TRPCError } from '@trpc/server';

const unpack = promisify(gunzip);

/** Larger chunks than the usual 16 kB: with those, most of the time is lost between them. */
const PIECE_BYTES = 256 * 1024;
/** What is read as text at once: everybody else waits meanwhile. */
const TEXT_BYTES = 4 * 1024 * 1024;

const readText = async (bytes: Buffer): Promise<string> => {
  const decoder = new StringDecoder();
  let text = '';
  for (let start = 0; start < bytes.length; start += TEXT_BYTES) {
    text += decoder.write(bytes.subarray(start, start + TEXT_BYTES));
    await setImmediate();
  }
  return text + decoder.end();
};

/**
 * The request with its text decompressed if it came gzipped. This happens only when the text is read, and by then the
 * caller is known. It stops at `maxBytes`: a small gzip file can contain gigabytes (a zip bomb). `admit` is told the size
 * before the text is read, and may throw.
 */
export const unpacked = (request: Request, maxBytes: number, admit: (bytes: number) => void): Request => {
  if (request.headers.get('content-encoding') !== 'gzip') return request;
  const text = async () => {
    const packed = await request.arrayBuffer();
    const bytes = await unpack(packed, { maxOutputLength: maxBytes, chunkSize: PIECE_BYTES }).catch((cause) => {
      const isTooLarge = (cause as NodeJS.ErrnoException).code === 'ERR_BUFFER_TOO_LARGE';
      throw new TRPCError({ code: isTooLarge ? 'PAYLOAD_TOO_LARGE' : 'BAD_REQUEST', cause });
    });
    admit(bytes.length);
    return readText(bytes);
  };
  const { url, method, headers, signal } = request;
  return Object.assign(new Request(url, { method, headers, signal }), { text });
};
