import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { TRPCError } from '@trpc/server';

const unpack = promisify(gunzip);

/** Larger chunks than the usual 16 kB: with those, most of the time is lost between them. */
const PIECE_BYTES = 256 * 1024;

/**
 * The request with its body decompressed if it came gzipped. This happens only when the body is read, and by then the
 * caller is known. It stops at `maxBytes`: a small gzip file can contain gigabytes (a zip bomb).
 */
export const unpacked = (request: Request, maxBytes: number): Request => {
  if (request.headers.get('content-encoding') !== 'gzip') return request;
  const body = new ReadableStream(
    {
      pull: async (controller) => {
        const packed = await request.arrayBuffer();
        try {
          controller.enqueue(await unpack(packed, { maxOutputLength: maxBytes, chunkSize: PIECE_BYTES }));
          controller.close();
        } catch (cause) {
          const isTooLarge = (cause as NodeJS.ErrnoException).code === 'ERR_BUFFER_TOO_LARGE';
          throw new TRPCError({ code: isTooLarge ? 'PAYLOAD_TOO_LARGE' : 'BAD_REQUEST', cause });
        }
      },
    },
    { highWaterMark: 0 },
  );
  const { url, method, headers, signal } = request;
  return new Request(url, { method, headers, signal, body, duplex: 'half' } as RequestInit);
};
