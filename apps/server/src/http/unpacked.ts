import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { TRPCError } from '@trpc/server';

const unpack = promisify(gunzip);

/** With the usual pieces of 16 kB most of the time is spent between them. */
const PIECE_BYTES = 256 * 1024;

/**
 * The request with its body unpacked if it came gzipped. That is done only when the body is read, by when the caller is
 * known, and ends at `maxBytes`: a thousandfold of nothing packs into very little.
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
