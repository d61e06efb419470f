import { createGunzip } from 'node:zlib';
import { MAX_UPLOAD_BYTES } from '@quorvelane/domain/upload';
import { TRPCError } from '@trpc/server';
import { makeTurns } from '../limits/makeTurns.ts';
import { ApiError } from '../procedures/ApiError.ts';
import { PIECE_BYTES, parsePieces, wholeText } from './parseInSteps.ts';
import type { ReceivedRequest } from './receiveBody.ts';

/** The length of the text stands in the last bytes of a gzip file, and its checksum before that. */
const LENGTH_BYTES = 4;

/** Unpacks no more than the file says that it holds: a small one can contain gigabytes (a zip bomb). */
async function* unpack(packed: Buffer, length: number) {
  const gunzip = createGunzip({ chunkSize: Math.max(64, Math.min(length, PIECE_BYTES)) });
  gunzip.end(packed);
  let done = 0;
  for await (const piece of gunzip as AsyncIterable<Buffer>) {
    done += piece.length;
    if (done > length) throw new Error('The text is longer than stated');
    yield piece;
  }
}

/** Large texts are parsed one after the other: each takes the processor for seconds, and memory for what is made of it. */
const inTurn = makeTurns('large uploads, one account', 1, 1000);

type Caller = {
  userId: string;
  /** Is told the size of the text before anything is unpacked, and may throw. Returns what takes that back. */
  admit(bytes: number): () => void;
};

/**
 * The request with its text decompressed if it came gzipped. This happens only when the text is read, and by then the
 * caller is known.
 */
export const unpacked = (request: Request, received: ReceivedRequest, { userId, admit }: Caller): Request => {
  const { url, method, headers, signal } = request;
  const take = (bytes: number) => {
    if (!received.place?.take(bytes)) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds: 10 });
  };
  const text = async () => {
    const sent = received.rawBody;
    if (!sent) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
    const isPacked = headers.get('content-encoding') === 'gzip';
    if (isPacked && sent.length < LENGTH_BYTES) throw new TRPCError({ code: 'BAD_REQUEST' });
    const length = isPacked ? sent.readUInt32LE(sent.length - LENGTH_BYTES) : sent.length;
    if (length > MAX_UPLOAD_BYTES) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
    const giveBack = admit(length);
    let hasBegun = false;
    const read = async () => {
      // What is parsed at once is also there as a string, of two bytes for each character if one of them is Arabic.
      take(isPacked ? length : 3 * length);
      hasBegun = true;
      return isPacked ? parsePieces(unpack(sent, length), take) : wholeText(sent, take);
    };
    const reading = length > PIECE_BYTES ? inTurn(read, { key: userId, signal }) : read();
    return reading.catch((cause) => {
      // Whoever found no room comes again. What was read counts: else texts that fail at their end could be sent for ever.
      if (!hasBegun) giveBack();
      throw cause instanceof TRPCError ? cause : new TRPCError({ code: 'BAD_REQUEST', cause });
    });
  };
  return Object.assign(new Request(url, { method, headers, signal }), { text });
};
